import { promiseTimeout } from '@vueuse/core'
import { readableReason } from '@/api/replies'
import { showGlobalToast, showToast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { savePicture } from '@/platform/pictures'
import { resolveAssetUrl } from './asset-url'
import { showAlert } from './dialogs'

type Picture = Pick<LocalFile, 'blob' | 'name'>

const maxDownloadMs = 60_000
const maxSaveMs = 20_000
const longPressHint = '可长按图片保存'
const saveTimeoutText = `保存超时：请在系统设置里允许「存储/相册」权限后重试（也${longPressHint}）`

/** True while a picture is being saved. All pages share it, so that the app saves only one picture at a time. */
let albumSaveBusy = false

export const saveFileToAlbum = ({ blob, name }: Picture): Promise<{ ok: boolean; errMsg?: string }> =>
  savePicture(blob, name).then(
    () => ({ ok: true }),
    (failure) => ({ ok: false, errMsg: readableReason(failure) || '原生相册接口失败' }),
  )

/**
 * Downloads a picture without the user's login and saves it to the album. Returns `'lost'` if the download failed,
 * and `'refused'` if the album did not accept the picture. Shows no message: the page that calls it tells the user
 * about the outcome.
 */
export async function downloadPictureToAlbum(
  url: string,
  name: string,
): Promise<'saved' | 'refused' | 'lost'> {
  const file = await download({ url }).catch(() => null)
  if (!file) return 'lost'
  return (await saveFileToAlbum({ blob: file.blob, name })).ok ? 'saved' : 'refused'
}

/**
 * Saves a picture to the album and shows the outcome in an alert. Returns true if the picture was saved, after the
 * user has closed the alert.
 */
export async function saveLocalImageToAlbum(picture: Picture | null | undefined): Promise<boolean> {
  if (!picture) return showAlert('没有可保存的图片').then(() => false)
  if (albumSaveBusy) {
    showToast('正在保存，请稍候…')
    return false
  }
  albumSaveBusy = true
  const { ok, errMsg } = await saveFileToAlbum(picture)
  albumSaveBusy = false
  await showAlert(ok ? '已保存到相册' : `保存失败（${errMsg}）`)
  return ok
}

/** Encodes an address that may be partly encoded already: `%20` must not become `%2520`. */
const encodeUnencoded = (url: string) => encodeURI(url).replace(/%25(?=[\da-f]{2})/gi, '%')

const textAfter = (time: number, text: string) => promiseTimeout(time).then(() => text)

function showProgress(received: number, total: number) {
  const percent = total > 0 ? Math.min(Math.round((received / total) * 100), 100) : 0
  showGlobalToast(`下载中 ${percent}%`, { duration: 1500, inPlace: true })
}

const downloadFailedText = (reason: string) => `下载失败${reason}，${longPressHint}`

/**
 * Downloads a picture. If this fails, resolves with an error text for the user. The request has no timeout of its
 * own, because the timeout in `downloadImageToAlbum` shows a clearer message.
 */
const fetchPicture = (url: string, signal: AbortSignal): Promise<LocalFile | string> =>
  download({ url, signal, timeout: 0, onProgress: showProgress }).then(
    (picture) => (picture.size ? picture : downloadFailedText('（无响应）')),
    (failure) =>
      downloadFailedText(
        failure.code > 0 ? `（${failure.code}）` : `：${readableReason(failure) || '网络异常'}`,
      ),
  )

/**
 * Downloads and saves a picture. Never rejects: resolves with a text that tells the user about the success or the
 * failure.
 */
async function fetchAndSave(url: string, signal: AbortSignal): Promise<string> {
  showProgress(0, 0)
  const picture = await fetchPicture(url, signal)
  if (typeof picture === 'string') return picture
  showGlobalToast('保存中…', { duration: 1500, inPlace: true })
  const saving = saveFileToAlbum(picture).then(({ ok, errMsg }) =>
    ok ? '已保存到相册' : `保存失败（${errMsg}），${longPressHint}`,
  )
  return Promise.race([saving, textAfter(maxSaveMs, saveTimeoutText)])
}

/** Downloads a picture and saves it to the album. Resolves when the user has closed the alert with the outcome. */
export async function downloadImageToAlbum(address: string | undefined): Promise<void> {
  if (!address) return showToast('暂无可下载的图片')
  if (albumSaveBusy) return showToast('正在下载，请稍候…')
  albumSaveBusy = true
  const abortController = new AbortController()
  const outcome = await Promise.race([
    fetchAndSave(encodeUnencoded(resolveAssetUrl(address)), abortController.signal),
    textAfter(maxDownloadMs, `下载超时，${longPressHint}`),
  ])
  abortController.abort()
  albumSaveBusy = false
  await showAlert(outcome)
}
