import { readableReason, recordOrEmpty } from '@/api/replies'
import { isAccessRefused } from '@/platform/access'
import { download } from '@/platform/http'
import { savePicture } from '@/platform/pictures'
import { resolveAssetUrl } from '@/shell/asset-url'

function longPictureUrl({ image_url, url, exported_image_url, message, status }: any): string {
  const pictureUrl = image_url || url || exported_image_url
  if (pictureUrl) return resolveAssetUrl(pictureUrl)
  const reason = message || status
  throw new Error(reason ? `长图生成失败：${reason}` : '长图生成失败，请稍后重试')
}

function rejectDownload(failure: any): never {
  const reason = failure.code > 0 ? `HTTP ${failure.code}` : readableReason(failure)
  throw new Error(`长图下载失败：${reason || '请检查网络后重试'}`)
}

function rejectAlbum(failure: unknown): never {
  throw new Error(
    isAccessRefused(failure) ? '未获得相册权限，请在系统设置中允许后重试' : '保存到相册失败，请重试',
  )
}

/**
 * Downloads the long image that the service has made of the comic, and saves it in the photo album. Rejects with a
 * text for the user.
 */
export async function saveLongPicture(reply: any, title = '') {
  const url = longPictureUrl({ ...recordOrEmpty(reply), ...recordOrEmpty(reply?.data) })
  const { blob } = await download({ url }).catch(rejectDownload)
  await savePicture(blob, title || '漫画').catch(rejectAlbum)
}
