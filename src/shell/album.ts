import { promiseTimeout } from '@vueuse/core'
import { readableReason } from '@/api/replies'
import { showGlobalToast, showToast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { savePicture } from '@/platform/pictures'
import { resolveAssetUrl } from './asset-url'
import { showAlert } from './dialogs'

type Picture = Pick<LocalFile, 'blob' | 'name'>

const longestRun = 60_000
const longestSave = 20_000
const otherWay = '可长按图片保存'
const closedAlbumText = `保存超时：请在系统设置里允许「存储/相册」权限后重试（也${otherWay}）`

/** One picture at a time in the whole app, whichever page has asked. */
let albumSaveBusy = false

export const saveFileToAlbum = ({ blob, name }: Picture): Promise<{ ok: boolean; errMsg?: string }> =>
  savePicture(blob, name).then(
    () => ({ ok: true }),
    (failure) => ({ ok: false, errMsg: readableReason(failure) || '原生相册接口失败' }),
  )

/** How far a public picture has come, which the user is told in the words of its page: the login does not go along. */
export async function savePublicPicture(url: string, name: string): Promise<'saved' | 'refused' | 'lost'> {
  const file = await download({ url }).catch(() => null)
  if (!file) return 'lost'
  return (await saveFileToAlbum({ blob: file.blob, name })).ok ? 'saved' : 'refused'
}

/** True when the album has it. Resolves once the user has been told. */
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

/** What is encoded already stays as it is. */
const encoded = (url: string) => encodeURI(url).replace(/%25(?=[\da-f]{2})/gi, '%')

const after = (time: number, text: string) => promiseTimeout(time).then(() => text)

function tellProgress(received: number, total: number) {
  const share = total > 0 ? Math.min(Math.round((received / total) * 100), 100) : 0
  showGlobalToast(`下载中 ${share}%`, { duration: 1500, inPlace: true })
}

const lost = (reason: string) => `下载失败${reason}，${otherWay}`

/** Without a time-out of its own: that of the run has the better words. */
const fetchPicture = (url: string, signal: AbortSignal): Promise<LocalFile | string> =>
  download({ url, signal, timeout: 0, onProgress: tellProgress }).then(
    (picture) => (picture.size ? picture : lost('（无响应）')),
    (failure) =>
      lost(failure.code > 0 ? `（${failure.code}）` : `：${readableReason(failure) || '网络异常'}`),
  )

/** Resolves with how it went, in words for the user. */
async function fetchAndSave(url: string, signal: AbortSignal): Promise<string> {
  tellProgress(0, 0)
  const picture = await fetchPicture(url, signal)
  if (typeof picture === 'string') return picture
  showGlobalToast('保存中…', { duration: 1500, inPlace: true })
  const saving = saveFileToAlbum(picture).then(({ ok, errMsg }) =>
    ok ? '已保存到相册' : `保存失败（${errMsg}），${otherWay}`,
  )
  return Promise.race([saving, after(longestSave, closedAlbumText)])
}

/** Resolves once the user has been told how it went. */
export async function downloadImageToAlbum(address: string | undefined): Promise<void> {
  if (!address) return showToast('暂无可下载的图片')
  if (albumSaveBusy) return showToast('正在下载，请稍候…')
  albumSaveBusy = true
  const run = new AbortController()
  const outcome = await Promise.race([
    fetchAndSave(encoded(resolveAssetUrl(address)), run.signal),
    after(longestRun, `下载超时，${otherWay}`),
  ])
  run.abort()
  albumSaveBusy = false
  await showAlert(outcome)
}
