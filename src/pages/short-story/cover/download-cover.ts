import type { ShortStory } from '@/api/records/novel'
import { isAccessRefused, openAppSettings } from '@/platform/access'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { download } from '@/platform/http'
import { savePicture } from '@/platform/pictures'
import { servicePictureUrl } from '@/shell/asset-url'
import { showConfirm, showNotice } from '@/shell/dialogs'

async function offerAppSettings() {
  const question = { title: '权限提示', confirmText: '去设置' }
  if (await showConfirm('需要相册权限才能保存封面，请在设置中开启', question)) await openAppSettings()
}

/** Saves the cover in the phone's album. Covers are public, so they are downloaded without the login. */
export async function downloadStoryCover({ cover_image, title }: ShortStory) {
  showLoading('下载中...')
  const picture = await download({ url: servicePictureUrl(cover_image) }).catch(() => null)
  const failure = picture && (await savePicture(picture.blob, title || '封面').catch((error) => error))
  hideLoading()
  if (!picture) return showNotice('下载失败，请重试', 'error')
  if (!failure) return showNotice('封面已保存到相册')
  if (isAccessRefused(failure)) return offerAppSettings()
  showNotice('保存失败，请重试', 'error')
}
