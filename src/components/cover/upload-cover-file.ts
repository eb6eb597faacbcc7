import { API_BASE } from '@/api'
import { serviceReply } from '@/api/outcomes'
import { loginHeader } from '@/api/login-header'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, recordOrEmpty, replyText } from '@/api/replies'
import { upload } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { checkLogin } from '@/shell/check-login'

export type CoverFile = Pick<LocalFile, 'blob' | 'name'>

/** The cover as the service names it. Throws the text that says why there is none. */
export function readCoverUrl(reply: ApiReply, failed: string): string {
  if (!isSuccess(reply)) throw replyText(reply, failed)
  const { image_url, cover_url, url } = recordOrEmpty(reply.data)
  const address = image_url || cover_url || url
  if (!address) throw failed
  return address
}

/** Resolves with the cover as the service names it; rejects with the text that says why there is none. */
export async function uploadCoverFile({ blob, name }: CoverFile): Promise<string> {
  const data = new FormData()
  data.append('action', 'upload')
  data.append('cover', blob, name)
  const sent = await upload({
    url: `${API_BASE}/generate_cover.php`,
    headers: loginHeader(),
    data,
  }).catch(() => null)
  if (!sent) throw '上传失败'
  if (sent.status === 401) await checkLogin()
  const answer = serviceReply(sent)
  if (!answer || typeof answer !== 'object') throw '上传失败，请稍后重试'
  return readCoverUrl(answer, '上传失败')
}
