/*
 * Replaces a user's avatar with an uploaded picture, which is stored only after its size has
 * passed the limit of 5,242,880 bytes.
 */
import { ok, Refusal, type Endpoint } from '../../core/call.ts'
import { keepPicture, pictureIn } from '../../core/uploads.ts'

const maxBytes = 5 * 1024 * 1024

export const avatar: Endpoint = {
  upload: async ({ store, user, body, origin }) => {
    const { type, bytes } = await pictureIn(body.avatar)
    if (bytes.length > maxBytes) throw new Refusal('图片大小不能超过5MB')
    const path = keepPicture(store, type, bytes)
    user.avatar = path
    return ok({ avatar_url: path, full_url: origin + path }, '上传成功')
  },
}
