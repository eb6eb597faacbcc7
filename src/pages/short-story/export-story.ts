import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { saveOpenableFile, openDocument } from '@/platform/files'
import { copyText } from '@/platform/system'
import { showConfirm, showNotice } from '@/shell/dialogs'
import { reportAndOpenFile } from '@/shell/file-download'

async function offerCopy(content: string) {
  if (!(await showConfirm('内容已生成，是否复制到剪贴板？'))) return
  await copyText(content).then(
    () => showNotice('已复制到剪贴板'),
    () => showNotice('复制失败', 'error'),
  )
}

/**
 * Saves the story as a text file. If that fails, writes a temporary file and opens it in another app. If that fails
 * too, offers to copy the text.
 */
export async function exportStoryTxt(title: string, text: string) {
  if (!text.trim()) return showNotice('暂无内容可下载', 'info')
  const content = `${title}\n\n${text}`
  const file = new Blob([content], { type: 'text/plain' })
  const name = `${Date.now()}_${title.replace(/[\\/:*?"<>|]/g, '_')}.txt`
  showLoading('下载中...')
  const openFile = await saveOpenableFile(file, name).catch(() => null)
  hideLoading()
  if (openFile) return reportAndOpenFile(openFile, '文件已保存到应用目录')
  await openDocument(file, name).then(
    () => showToast({ title: '下载成功', icon: 'success' }),
    () => offerCopy(content),
  )
}
