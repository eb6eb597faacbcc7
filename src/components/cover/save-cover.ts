import { API_BASE, convertToFriendlyMessage } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { download, upload } from '@/platform/http'

/** A cover that its work does not have yet. */
export interface NewCover {
  /** An address, or the picture itself as a data URL. */
  image: string
  /** A picture of the author's own, which the service does not have. */
  isOwn: boolean
}

/** Gives the work its new cover. Resolves with the text that says why not, and with nothing when it has it. */
export async function saveCover(workId: Id, { image, isOwn }: NewCover): Promise<string | undefined> {
  const data = new FormData()
  data.append('id', String(workId))
  if (isOwn) data.append('cover_image', (await download({ url: image })).blob, 'cover.jpg')
  else data.append('cover_image', image)
  const url = `${API_BASE}/novel.php?action=update_cover`
  try {
    const reply = await upload({ url, headers: loginHeader(), data })
    if (isOwn && reply.status !== 200) return `服务器错误: ${reply.status}`
    if (isOwn && typeof reply.data !== 'object') return '服务器返回数据格式错误'
    return accepted(reply.data) ? undefined : replyText(reply.data, '修改失败，请重试')
  } catch (failure: any) {
    return `修改失败：${convertToFriendlyMessage(failure?.message || '网络错误')}`
  }
}
