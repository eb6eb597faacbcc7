import { hideLoading, showLoading } from '@/platform/dialogs'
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
      onProgress: (received, total) =>
        showLoading(
          total ? `${title} ${Math.min(Math.round((received / total) * 100), 100)}%` : `${title}...`,
        ),
    })
  } finally {
    hideLoading()
  }
}
