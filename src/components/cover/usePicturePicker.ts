import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { showToast } from '@/platform/dialogs'
import { choosePictures, type LocalPicture } from '@/platform/pictures'

const untilNoteIsSeen = 100

interface PickerRules {
  /** In bytes. */
  largest?: number
  /** Whoever picks nothing is told so. */
  tellsCancel?: boolean
}

/** A picture of the user's own. A note says what the access to the album is for while the system asks for it. */
export function usePicturePicker({ largest = 5 * 1024 * 1024, tellsCancel = true }: PickerRules = {}) {
  const noteShown = ref(false)
  let newest = 0

  async function pickPicture(): Promise<LocalPicture | null> {
    const own = ++newest
    noteShown.value = true
    await promiseTimeout(untilNoteIsSeen)
    if (own !== newest) return null
    const choice = await choosePictures().catch(() => null)
    if (own !== newest) return null
    noteShown.value = false
    if (choice?.status === 'cancelled' && !tellsCancel) return null
    const picture = choice?.status === 'picked' ? choice.pictures[0] : undefined
    const fault = !picture
      ? '选择图片失败'
      : picture.size > largest
        ? '图片大小不能超过5MB'
        : !picture.width || !picture.height
          ? '图片加载失败'
          : ''
    if (!picture || fault) {
      showToast(fault)
      return null
    }
    return picture
  }

  return { noteShown, pickPicture }
}
