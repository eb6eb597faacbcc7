import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import type { ComicScene, ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { recentChanges } from '../calls/recent-changes'
import { sceneId } from '../scenes/scene-tree'

const pictureFields = [
  'shot_image_url',
  'generated_image_url',
  'image_width',
  'image_height',
  'status',
  'shot_status',
] as const

/**
 * The shots (pictures) of the open comic page. In `currentShots`, each picture already has the scene that the user has
 * chosen for it, even if this choice is not saved yet.
 */
export function useShots() {
  const loadedShots = shallowRef<ComicShot[]>([])
  /**
   * Scenes that the user has chosen but that are not saved yet, by the id of the comic picture. They are kept when
   * the pictures are reloaded.
   */
  const chosenScenes = shallowReactive(new Map<string, ComicScene>())
  const currentShots = computed(() =>
    loadedShots.value.map((shot) => {
      const scene = chosenScenes.get(`${shot.id}`)
      return scene ? { ...shot, selected_scene_id: sceneId(scene), selected_scene: scene } : shot
    }),
  )
  /**
   * The index of the selected slot on the page, from 0. A slot is one of the areas into which a comic page is
   * divided. Each slot holds one picture or is empty.
   */
  const selectedSlotId = ref<number>()
  const selectedShot = computed(() =>
    currentShots.value.find(({ slot_index }) => Number(slot_index ?? 0) === selectedSlotId.value),
  )
  /** The id of the comic picture whose settings are open in the sheet 镜头配置. */
  const shotInSettingsId = ref<Id>()
  const shotInSettings = computed(() =>
    currentShots.value.find(({ id }) => `${id}` === `${shotInSettingsId.value}`),
  )
  /**
   * For each comic picture, a number that changes whenever the picture changes. It is added to the URL, since a new
   * picture may have the URL of the old one.
   */
  const shotImageVersions = reactive<Record<Id, number>>({})

  function setLoadedShots(rows: unknown) {
    const slotIndexOf = ({ slot_index }: ComicShot) => Number(slot_index ?? 0)
    loadedShots.value = listOrEmpty<ComicShot>(rows).sort(
      (one, other) => slotIndexOf(one) - slotIndexOf(other),
    )
  }
  const savedChanges = recentChanges<ComicShot>()
  /** Updates a comic picture with values that the service has saved. Replies to older requests do not overwrite them. */
  function setShotFields(id: Id, changes: Partial<ComicShot>) {
    savedChanges.add(id, changes)
    loadedShots.value = loadedShots.value.map((shot) =>
      `${shot.id}` === `${id}` ? { ...shot, ...changes } : shot,
    )
  }

  const bumpImageVersion = (id: Id) => void (shotImageVersions[id] = Date.now())
  /**
   * Updates a comic picture that was drawn. Fields that are missing or empty in `newFields` keep their old values.
   */
  function updateShotImage(newFields: Partial<ComicShot> & { id: Id }) {
    const shot = currentShots.value.find(({ id }) => `${id}` === `${newFields.id}`)
    const changes = pictureFields
      .filter((name) => (newFields[name] ?? '') !== '')
      .map((name) => [name, newFields[name]])
    if (newFields.shot_image_url && newFields.shot_image_url !== shot?.shot_image_url)
      bumpImageVersion(newFields.id)
    setShotFields(newFields.id, Object.fromEntries(changes))
  }

  /** Call this when the service has saved the scene that was chosen for a comic picture. */
  function markSceneSaved(id: Id) {
    const scene = chosenScenes.get(`${id}`)
    if (!scene) return
    setShotFields(id, { selected_scene_id: sceneId(scene), selected_scene: scene })
    chosenScenes.delete(`${id}`)
  }

  return {
    currentShots,
    selectedSlot: selectedSlotId,
    selectedShot,
    shotInSettings,
    setShotInSettings(shot?: ComicShot) {
      shotInSettingsId.value = shot?.id
      if (shot) selectedSlotId.value = Number(shot.slot_index ?? 0)
    },
    setLoadedShots,
    /** Call this when you send a request for the pictures of a page, and call the returned function with the reply. */
    trackRequest() {
      const applyNewerChanges = savedChanges.trackRequest()
      return (rows: unknown) => setLoadedShots(listOrEmpty<ComicShot>(rows).map(applyNewerChanges))
    },
    setShotFields,
    chooseScene: (id: Id, scene: ComicScene) => void chosenScenes.set(`${id}`, scene),
    hasUnsavedScene: (id: Id) => chosenScenes.has(`${id}`),
    markSceneSaved,
    shotImageVersions: shotImageVersions as Readonly<typeof shotImageVersions>,
    bumpImageVersion,
    updateShotImage,
  }
}

export type Shots = ReturnType<typeof useShots>
