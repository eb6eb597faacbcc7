import { API_BASE } from '@/api'
import { serviceReply } from '@/api/outcomes'
import { loginHeader } from '@/api/login-header'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, recordOrEmpty, replyText } from '@/api/replies'
import { upload } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { ensureLogin } from '@/shell/ensure-login'

export type CoverFile = Pick<LocalFile, 'blob' | 'name'>

/** Returns the address of the cover in a reply. Throws a text for the user if there is none. */
export function readCoverUrl(reply: ApiReply, failedText: string): string {
  if (!isSuccess(reply)) throw replyText(reply, failedText)
  const { image_url, cover_url, url } = recordOrEmpty(reply.data)
  const address = image_url || cover_url || url
  if (!address) throw failedText
  return address
}

/** Uploads a picture and resolves with its address. Rejects with a text for the user if the upload fails. */
export async function uploadCoverFile({ blob, name }: CoverFile): Promise<string> {
  const formData = new FormData()
  formData.append('action', 'upload')
  formData.append('cover', blob, name)
  const response = await upload({
    url: `${API_BASE}/generate_cover.php`,
    headers: loginHeader(),
    data: formData,
  }).catch(() => null)
  if (!response) throw '上传失败'
  if (response.status === 401) await ensureLogin()
  const reply = serviceReply(response)
  if (!reply || typeof reply !== 'object') throw '上传失败，请稍后重试'
  return readCoverUrl(reply, '上传失败')
}
