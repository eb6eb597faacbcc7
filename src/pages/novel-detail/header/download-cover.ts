import { API_BASE } from '@/api'
import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import { previewPictures, savePicture } from '@/platform/pictures'

function fullCoverUrl(path: string) {
  if (/^(https?:|data:|blob:)/.test(path)) return path
  if (path.startsWith('/api/')) return API_BASE + path.slice('/api'.length)
  if (/^\/(uploads|static)\//.test(path)) return LIVE_SERVICE_ORIGIN + path
  return `${API_BASE}/${path.replace(/^\//, '')}`
}

/**
 * Saves the cover in the photo album of the phone. Covers are public, so the request is sent without the login token.
 */
export async function downloadCover(path: string | undefined, title = '') {
  if (!path) return showToast('暂无封面')
  showLoading('下载中...')
  const file = await download({ url: fullCoverUrl(path) }).catch(() => null)
  hideLoading()
  if (!file) return showToast('下载失败')
  try {
    await savePicture(file.blob, title || '封面')
    showToast({ title: '保存成功', icon: 'success' })
  } catch {
    await previewPictures([URL.createObjectURL(file.blob)])
    showToast('可长按保存')
  }
}
