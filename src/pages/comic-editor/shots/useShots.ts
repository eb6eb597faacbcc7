import { computed, reactive, ref, shallowRef } from 'vue'
import type { ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listIn } from '@/api/replies'

/** The shots of the open page. */
export function useShots() {
  const shots = shallowRef<ComicShot[]>([])
  /** The place of a slot, from 0. */
  const selectedSlot = ref<number>()
  const selectedShot = computed(() =>
    shots.value.find(({ slot_index }) => Number(slot_index ?? 0) === selectedSlot.value),
  )
  /** The one whose settings are open. */
  const configuredId = ref<Id>()
  const configuredShot = computed(() => shots.value.find(({ id }) => `${id}` === `${configuredId.value}`))
  /** By shot: goes on whenever its picture is another one, at whatever address. */
  const imageVersions = reactive<Record<Id, number>>({})

  function showShots(rows: unknown) {
    const place = ({ slot_index }: ComicShot) => Number(slot_index ?? 0)
    shots.value = listIn<ComicShot>(rows).sort((one, other) => place(one) - place(other))
  }
  const changeShot = (id: Id, changes: Partial<ComicShot>) =>
    void (shots.value = shots.value.map((shot) =>
      `${shot.id}` === `${id}` ? { ...shot, ...changes } : shot,
    ))

  return {
    shots,
    selectedSlot,
    selectedShot,
    configuredShot,
    configure(shot?: ComicShot) {
      configuredId.value = shot?.id
      if (shot) selectedSlot.value = Number(shot.slot_index ?? 0)
    },
    showShots,
    changeShot,
    imageVersions: imageVersions as Readonly<typeof imageVersions>,
    renewImage: (id: Id) => void (imageVersions[id] = Date.now()),
  }
}

export type Shots = ReturnType<typeof useShots>
