import { showToast } from '@/platform/dialogs'
import type { LocalPicture, ChoosePicturesOptions } from '@/platform/pictures'
import { usePhotoAccess } from './usePhotoAccess'

export interface PickerRules extends Pick<ChoosePicturesOptions, 'source'> {
  /** In bytes. */
  largest?: number
  /** Whoever picks nothing is told so. */
  tellsCancel?: boolean
}

/** A picture of the user's own that can become a cover. */
export function usePicturePicker({
  largest = 5 * 1024 * 1024,
  tellsCancel = true,
  source,
}: PickerRules = {}) {
  const { noteShown, choosePhoto } = usePhotoAccess({ source })

  async function pickPicture(): Promise<LocalPicture | null> {
    const choice = await choosePhoto()
    if (!choice || (choice.status === 'cancelled' && !tellsCancel)) return null
    const picture = choice.status === 'picked' ? choice.pictures[0] : undefined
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
