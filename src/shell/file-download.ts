import { promiseTimeout } from '@vueuse/core'
import { hideLoading, loadingTitle, showLoading, showModal, showToast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'

/** Fetches a file under the loading indicator, which counts along. Rejects when it does not arrive whole. */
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
        const share = total && `${Math.min(Math.round((received / total) * 100), 100)}%`
        // It goes on without the indicator once its page has been left.
        if (loadingTitle.value !== undefined) showLoading(share ? `${title} ${share}` : `${title}...`)
      },
    })
  } finally {
    hideLoading()
  }
}

const untilToastIsRead = 500

/** Opens a document that was kept on the device; where no app can show it, its author reads where it is. */
export async function openSavedFile(openFile: () => Promise<void>, whereItIs: string) {
  showToast({ title: '下载成功', icon: 'success' })
  await promiseTimeout(untilToastIsRead)
  await openFile().catch(() => showModal({ title: '下载成功', content: whereItIs, showCancel: false }))
}
