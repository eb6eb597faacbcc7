import { showToast } from '@/platform/dialogs'
import type { LocalPicture, ChoosePicturesOptions } from '@/platform/pictures'
import { usePhotoChoice } from './usePhotoChoice'

export interface PickerRules extends Pick<ChoosePicturesOptions, 'source'> {
  maxBytes?: number
  /** Whether the user sees 选择图片失败 after closing the photo album without a choice. */
  reportsCancel?: boolean
}

/** Lets the user pick a picture for a cover. If it is too large or cannot be shown, the user is told so. */
export function usePicturePicker({
  maxBytes = 5 * 1024 * 1024,
  reportsCancel = true,
  source,
}: PickerRules = {}) {
  const { isPhotoNoteShown, choosePhoto } = usePhotoChoice({ source })

  async function pickPicture(): Promise<LocalPicture | null> {
    const choice = await choosePhoto()
    if (!choice || (choice.status === 'cancelled' && !reportsCancel)) return null
    const picture = choice.status === 'picked' ? choice.pictures[0] : undefined
    const problemText = !picture
      ? '选择图片失败'
      : picture.size > maxBytes
        ? '图片大小不能超过5MB'
        : !picture.width || !picture.height
          ? '图片加载失败'
          : ''
    if (!picture || problemText) {
      showToast(problemText)
      return null
    }
    return picture
  }

  return { isPhotoNoteShown, pickPicture }
}
