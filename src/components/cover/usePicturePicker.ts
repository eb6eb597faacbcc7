import { showToast } from '@/platform/dialogs'
import type { LocalPicture, ChoosePicturesOptions } from '@/platform/pictures'
import { usePhotoAccess } from './usePhotoAccess'

export interface PickerRules extends Pick<ChoosePicturesOptions, 'source'> {
  /** In bytes. */
  maxBytes?: number
  /** Whoever picks nothing is told so. */
  reportsCancel?: boolean
}

/** A picture of the user's own that can become a cover. */
export function usePicturePicker({
  maxBytes = 5 * 1024 * 1024,
  reportsCancel = true,
  source,
}: PickerRules = {}) {
  const { noteShown, choosePhoto } = usePhotoAccess({ source })

  async function pickPicture(): Promise<LocalPicture | null> {
    const choice = await choosePhoto()
    if (!choice || (choice.status === 'cancelled' && !reportsCancel)) return null
    const picture = choice.status === 'picked' ? choice.pictures[0] : undefined
    const fault = !picture
      ? '选择图片失败'
      : picture.size > maxBytes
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
