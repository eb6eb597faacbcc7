import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { download, upload, type HttpReply } from '@/platform/http'

/** A cover that its work does not have yet. */
export interface NewCover {
  /** An address, or the picture itself as a data URL. */
  image: string
  /** A picture of the author's own, which the service does not have. */
  isOwn: boolean
}

/** Rejects when no reply arrived; any other is its page's to judge. */
export async function updateWorkCover(workId: Id, { image, isOwn }: NewCover): Promise<HttpReply> {
  const data = new FormData()
  data.append('id', String(workId))
  if (isOwn) {
    const { blob, type } = await download({ url: image })
    data.append('cover_image', blob, type === 'image/png' ? 'cover.png' : 'cover.jpg')
  } else data.append('cover_image', image)
  return upload({ url: `${API_BASE}/novel.php?action=update_cover`, headers: loginHeader(), data })
}
