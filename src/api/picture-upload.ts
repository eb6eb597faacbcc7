import { upload } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { serviceReply } from './outcomes'
import { containsAny, requestNetworkKeywords } from './failure-keywords'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import type { ApiReply } from './records/reply'

interface UploadOptions {
  action?: string
  /** Error message if the connection was lost. */
  noReplyText?: string
  /** Error message if the reply is not JSON. */
  unreadableText?: string
}

/**
 * Returns a function that uploads a picture. It also resolves if the service refuses the picture: check the `code` of
 * the reply.
 */
const uploadTo =
  <T>(
    endpoint: string,
    fieldName: string,
    {
      action = 'upload',
      noReplyText = '您的网络遇到问题，请刷新后重试！',
      unreadableText = '解析响应失败',
    }: UploadOptions = {},
  ) =>
  async (picture: Pick<LocalFile, 'blob' | 'name'>): Promise<ApiReply<T>> => {
    const data = new FormData()
    data.append(fieldName, picture.blob, picture.name)
    const reply = await upload({
      url: `${API_BASE}/${endpoint}?action=${action}`,
      headers: loginHeader(),
      data,
    }).catch((failure: Partial<Error>) => {
      const message = failure?.message || '上传失败'
      const isNetworkError = containsAny(message.toLowerCase(), requestNetworkKeywords)
      throw new Error(isNetworkError ? noReplyText : message)
    })
    const body = serviceReply(reply)
    if (!body || typeof body !== 'object') throw new Error(unreadableText)
    return body
  }

export type CoverImage = Partial<Record<'image_url' | 'cover_url' | 'url', string>>
export const uploadCover = uploadTo<CoverImage>('generate_cover.php', 'cover')
export const uploadAvatar = uploadTo<{ full_url?: string; avatar_url?: string }>('avatar.php', 'avatar')
export const uploadChatImage = uploadTo<{ url?: string; thumb_url?: string }>('chat.php', 'image', {
  action: 'upload_image',
  noReplyText: '图片上传失败',
  unreadableText: '上传失败',
})
