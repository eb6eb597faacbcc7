import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { Novel } from '@/api/records/novel'
import { isSuccess, parseRecord, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { saveOpenableFile } from '@/platform/files'
import { ensureLogin } from '@/shell/ensure-login'
import { downloadWithProgress, reportAndOpenFile } from '@/shell/file-download'

export async function exportTxt(novel: Novel | null) {
  if (!novel?.id) return showToast('小说信息加载失败')
  const file = await downloadWithProgress(
    `${API_BASE}/chapter.php?action=export_txt&novel_id=${encodeURIComponent(novel.id)}`,
    { headers: loginHeader() },
  ).catch(() => null)
  const problem = file ? await problemIn(file.blob) : '下载失败'
  if (!file || problem) {
    if (await ensureLogin()) showToast(problem)
    return
  }
  const openFile = await saveOpenableFile(file.blob, `${novel.title || '小说'}.txt`).catch(() => null)
  if (!openFile) return showToast('保存失败')
  await reportAndOpenFile(openFile, '文件已保存，可使用其他应用打开查看')
}

/**
 * Returns the error text if the downloaded file is not the novel. With a status of 200 the service may still send a
 * refusal, an HTML page or an empty file.
 */
async function problemIn(blob: Blob) {
  const fileStart = (await blob.slice(0, 65_536).text()).trim()
  const reply = parseRecord(fileStart)
  if (reply && !isSuccess(reply)) return replyText(reply, '下载失败')
  return reply || !fileStart || /^<(!doctype|html)/i.test(fileStart) ? '下载失败' : ''
}
