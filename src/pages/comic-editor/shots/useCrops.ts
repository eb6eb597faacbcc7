import { ref, shallowReactive, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ComicShot, ShotCrop } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { useDebouncedSaving } from '@/composables/useDebouncedSaving'
import { callComicAction } from '../calls/comic-action'
import type { PendingSaves } from '../frame/usePendingSaves'
import type { Pages } from '../page-list/usePages'
import { fitCrop } from './crop'
import type { Shots } from './useShots'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  pendingSaves: Pick<PendingSaves, 'register'>
  borders: { refreshSlotFrames: (page: Id) => void }
  showMessage: (text: string) => void
}
interface Change {
  page: Id
  shot: Id
  crop: ShotCrop
}

/** How the pictures lie in their slots. */
export function useCrops({ projectId, pages, shots, pendingSaves, borders, showMessage }: Editor) {
  /** All that were made here: a listing may have been on its way before the service took them. */
  const made = shallowReactive(new Map<string, ShotCrop>())

  async function save({ page, shot, crop }: Change) {
    const fields = { project_id: projectId.value, shot_id: shot, crop }
    await callComicAction('save_shot_crop', fields).catch((failure) => {
      // A comic that is out keeps its pictures as they lie.
      if (isForbiddenOrGone(failure)) {
        forget(shot)
        showMessage(failure.message)
      }
      return pages.rethrowAndReloadIfGone(failure)
    })
    shots.setShotFields(shot, { crop })
    // The page has to be merged anew.
    pages.setPageFields(page, { image_url: '', merge_status: 0 })
    borders.refreshSlotFrames(page)
  }
  const saving = useDebouncedSaving(300, save)
  const { unsaved, saveLater, saveNow } = saving
  pendingSaves.register(saveNow, () => !unsaved.size)

  function forget(shot: Id) {
    saving.forget(shot)
    made.delete(`${shot}`)
  }

  return {
    cropOf: (shot: ComicShot) => fitCrop(made.get(`${shot.id}`) ?? shot.crop),
    changeCrop({ id }: ComicShot, crop: ShotCrop) {
      made.set(`${id}`, crop)
      saveLater(id, { page: pages.currentPage.value!.id, shot: id, crop })
    },
    /** Its picture is under a finger, or has not arrived since. */
    movedShot: ref<Id>(),
    saveNow,
    forget,
  }
}

export type Crops = ReturnType<typeof useCrops>
