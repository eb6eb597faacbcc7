import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { download, upload, type HttpReply } from '@/platform/http'

/** A cover that the user has made for a work, but not saved yet. */
export interface NewCover {
  /** A URL, or the whole picture as a data URL. */
  image: string
  /** Whether the user has picked the picture on the phone, so that it has to be uploaded. */
  isOwn: boolean
}

/**
 * Saves the cover of a work. Rejects only if there was no reply. If the service refuses the cover, the promise
 * resolves, so the caller has to check the reply.
 */
export async function updateWorkCover(workId: Id, { image, isOwn }: NewCover): Promise<HttpReply> {
  const formData = new FormData()
  formData.append('id', String(workId))
  if (isOwn) {
    const { blob, type } = await download({ url: image })
    formData.append('cover_image', blob, type === 'image/png' ? 'cover.png' : 'cover.jpg')
  } else formData.append('cover_image', image)
  return upload({ url: `${API_BASE}/novel.php?action=update_cover`, headers: loginHeader(), data: formData })
}
