import { upload } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { serviceReply } from './outcomes'
import { containsAny, requestNetworkKeywords } from './failure-keywords'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import type { ApiReply } from './records/reply'

interface UploadWords {
  action?: string
  /** The connection was. */
  lostText?: string
  unreadableText?: string
}

/** Resolves with the reply whatever its status: its `code` tells whether the picture was taken. */
const uploadTo =
  <T>(
    file: string,
    field: string,
    {
      action = 'upload',
      lostText = '您的网络遇到问题，请刷新后重试！',
      unreadableText = '解析响应失败',
    }: UploadWords = {},
  ) =>
  async (picture: Pick<LocalFile, 'blob' | 'name'>): Promise<ApiReply<T>> => {
    const data = new FormData()
    data.append(field, picture.blob, picture.name)
    const reply = await upload({
      url: `${API_BASE}/${file}?action=${action}`,
      headers: loginHeader(),
      data,
    }).catch((failure: Partial<Error>) => {
      const message = failure?.message || '上传失败'
      const lost = containsAny(message.toLowerCase(), requestNetworkKeywords)
      throw new Error(lost ? lostText : message)
    })
    const answer = serviceReply(reply)
    if (!answer || typeof answer !== 'object') throw new Error(unreadableText)
    return answer
  }

export type CoverAddress = Partial<Record<'image_url' | 'cover_url' | 'url', string>>
export const uploadCover = uploadTo<CoverAddress>('generate_cover.php', 'cover')
export const uploadAvatar = uploadTo<{ full_url?: string; avatar_url?: string }>('avatar.php', 'avatar')
export const uploadChatImage = uploadTo<{ url?: string; thumb_url?: string }>('chat.php', 'image', {
  action: 'upload_image',
  lostText: '图片上传失败',
  unreadableText: '上传失败',
})
