import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import type { ComicScene, ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { sceneId } from '../scenes/scene-tree'

const pictureFields = [
  'shot_image_url',
  'generated_image_url',
  'image_width',
  'image_height',
  'status',
  'shot_status',
] as const

/** The shots of the open page. */
export function useShots() {
  const listed = shallowRef<ComicShot[]>([])
  /** By shot: chosen for it, and not sent yet. No listing undoes them. */
  const chosenScenes = shallowReactive(new Map<string, ComicScene>())
  const list = computed(() =>
    listed.value.map((shot) => {
      const scene = chosenScenes.get(`${shot.id}`)
      return scene ? { ...shot, selected_scene_id: sceneId(scene), selected_scene: scene } : shot
    }),
  )
  /** The place of a slot, from 0. */
  const selectedSlot = ref<number>()
  const selectedShot = computed(() =>
    list.value.find(({ slot_index }) => Number(slot_index ?? 0) === selectedSlot.value),
  )
  /** The one whose settings are open. */
  const configuredId = ref<Id>()
  const configuredShot = computed(() => list.value.find(({ id }) => `${id}` === `${configuredId.value}`))
  /** By shot: goes on whenever its picture is another one, at whatever address. */
  const imageVersions = reactive<Record<Id, number>>({})

  function showShots(rows: unknown) {
    const place = ({ slot_index }: ComicShot) => Number(slot_index ?? 0)
    listed.value = listOrEmpty<ComicShot>(rows).sort((one, other) => place(one) - place(other))
  }
  const setShotFields = (id: Id, changes: Partial<ComicShot>) =>
    void (listed.value = listed.value.map((shot) =>
      `${shot.id}` === `${id}` ? { ...shot, ...changes } : shot,
    ))

  const bumpImageVersion = (id: Id) => void (imageVersions[id] = Date.now())
  /** One that was drawn or chosen anew goes into its shot. What is not told of it stays. */
  function showPicture(told: Partial<ComicShot> & { id: Id }) {
    const shot = list.value.find(({ id }) => `${id}` === `${told.id}`)
    const changes = pictureFields
      .filter((name) => (told[name] ?? '') !== '')
      .map((name) => [name, told[name]])
    if (told.shot_image_url && told.shot_image_url !== shot?.shot_image_url) bumpImageVersion(told.id)
    setShotFields(told.id, Object.fromEntries(changes))
  }

  /** The service has it now. */
  function settleScene(id: Id) {
    const scene = chosenScenes.get(`${id}`)
    if (!scene) return
    setShotFields(id, { selected_scene_id: sceneId(scene), selected_scene: scene })
    chosenScenes.delete(`${id}`)
  }

  return {
    list,
    selectedSlot,
    selectedShot,
    configuredShot,
    configure(shot?: ComicShot) {
      configuredId.value = shot?.id
      if (shot) selectedSlot.value = Number(shot.slot_index ?? 0)
    },
    showShots,
    setShotFields,
    chooseScene: (id: Id, scene: ComicScene) => void chosenScenes.set(`${id}`, scene),
    hasNewScene: (id: Id) => chosenScenes.has(`${id}`),
    settleScene,
    imageVersions: imageVersions as Readonly<typeof imageVersions>,
    bumpImageVersion,
    showPicture,
  }
}

export type Shots = ReturnType<typeof useShots>
