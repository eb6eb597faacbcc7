import { cropToJpeg } from '@/platform/crop-to-jpeg'
import { showToast } from '@/platform/dialogs'
import type { LocalPicture } from '@/platform/pictures'
import type { Box } from './crop-box'
import type { CoverFile } from './upload-cover-file'

const coverSize = { width: 600, height: 800 }

/** Crops a picture to a JPEG in the size of a cover. If that fails, the whole picture is returned instead. */
export const cropToCover = (picture: LocalPicture, cropArea: Box): Promise<CoverFile> =>
  cropToJpeg(picture, cropArea, coverSize).then(
    (blob) => ({ blob, name: 'cover.jpg' }),
    () => {
      showToast('裁剪失败，使用原图')
      return picture
    },
  )
