import { ref, shallowReactive, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ComicShot, ShotCrop } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { useDebouncedSaving } from '@/composables/useDebouncedSaving'
import { callComicAction } from '../calls/comic-action'
import type { PendingSaves } from '../frame/usePendingSaves'
import type { Pages } from '../page-list/usePages'
import { limitCrop } from './crop'
import type { Shots } from './useShots'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  pendingSaves: Pick<PendingSaves, 'register'>
  borders: { refreshSlotFrames: (page: Id) => void }
  showEditorMessage: (text: string) => void
}
interface CropChange {
  pageId: Id
  shotId: Id
  crop: ShotCrop
}

/** The crops of the comic's pictures: how far each picture is moved and zoomed within its area of the page. */
export function useCrops({ projectId, pages, shots, pendingSaves, borders, showEditorMessage }: Editor) {
  /**
   * The crops that the user has changed since the editor was opened. They replace the loaded ones, which may be
   * older.
   */
  const shotCrops = shallowReactive(new Map<string, ShotCrop>())

  async function save({ pageId, shotId, crop }: CropChange) {
    const fields = { project_id: projectId.value, shot_id: shotId, crop }
    await callComicAction('save_shot_crop', fields).catch((failure) => {
      // If the comic was published or this picture was deleted meanwhile, the new crop can never be saved. Forget it,
      // so that the picture returns to its saved crop.
      if (isForbiddenOrGone(failure)) {
        forget(shotId)
        showEditorMessage(failure.message)
      }
      return pages.rethrowAndReloadIfGone(failure)
    })
    shots.setShotFields(shotId, { crop })
    // The service has merged the pictures of this page into one image, which still shows the old crop. Remove that
    // image, so that it is created again.
    pages.setPageFields(pageId, { image_url: '', merge_status: 0 })
    borders.refreshSlotFrames(pageId)
  }
  const debouncedSaving = useDebouncedSaving(300, save)
  const { unsavedChanges, saveLater, saveNow } = debouncedSaving
  pendingSaves.register(saveNow, () => !unsavedChanges.size)

  function forget(shotId: Id) {
    debouncedSaving.forget(shotId)
    shotCrops.delete(`${shotId}`)
  }

  return {
    cropOf: (shot: ComicShot) => limitCrop(shotCrops.get(`${shot.id}`) ?? shot.crop),
    changeCrop({ id }: ComicShot, crop: ShotCrop) {
      shotCrops.set(`${id}`, crop)
      saveLater(id, { pageId: pages.currentPage.value!.id, shotId: id, crop })
    },
    /** The id of the comic picture that is being dragged. It stays set until the new position is saved. */
    movedShotId: ref<Id>(),
    saveNow,
    forget,
  }
}

export type Crops = ReturnType<typeof useCrops>
