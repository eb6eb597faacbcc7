import { promiseTimeout } from '@vueuse/core'
import { hideLoading, loadingTitle, showLoading, showModal, showToast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'

/**
 * Downloads a file and shows the progress in the loading indicator. Rejects if the file does not arrive completely.
 */
export async function downloadWithProgress(
  url: string,
  { headers, title = '下载中' }: { headers?: Record<string, string>; title?: string } = {},
): Promise<LocalFile> {
  showLoading('准备下载...')
  try {
    return await download({
      url,
      headers,
      onProgress(received, total) {
        const percentText = total && `${Math.min(Math.round((received / total) * 100), 100)}%`
        // The loading indicator closes when the user leaves the page, but the download continues. Do not open the
        // indicator again.
        if (loadingTitle.value !== undefined)
          showLoading(percentText ? `${title} ${percentText}` : `${title}...`)
      },
    })
  } finally {
    hideLoading()
  }
}

const toastReadingMs = 500

/**
 * Opens a document that was saved on the device. If no app can show it, a dialog tells the user where the file is.
 */
export async function reportAndOpenFile(openFile: () => Promise<void>, locationText: string) {
  showToast({ title: '下载成功', icon: 'success' })
  await promiseTimeout(toastReadingMs)
  await openFile().catch(() => showModal({ title: '下载成功', content: locationText, showCancel: false }))
}
