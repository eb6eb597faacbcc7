import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { cropPicture, picture } from '../../core/pictures.ts'
import { keepPicture, pictureIn } from '../../core/uploads.ts'

export const generateCover: Endpoint = {
  /**
   * The wizard for short stories sends no action, and expects the path of the cover in `cover_url` instead of
   * `image_url`.
   */
  '': (call) => {
    const { image_url } = drawCover(call, '·', '·').data as { image_url: string }
    return ok({ cover_url: image_url }, '生成成功')
  },
  ai_generate: (call) => drawCover(call, '·', '·'),
  default_generate: (call) => drawCover(call, '《', '》'),

  upload: async (call) => {
    const { type, bytes } = await pictureIn(call.body.cover)
    return storeCover(call, type, bytes)
  },

  upload_crop: async (call) => {
    const { type, bytes } = await pictureIn(call.body.image)
    const cropped = cropPicture(bytes, type, JSON.parse(call.body.cropRect ?? 'null'))
    if (!cropped) throw new Refusal('裁剪范围无效')
    return storeCover(call, 'image/svg+xml', new TextEncoder().encode(cropped))
  },
}

function drawCover({ body }: Call, before: string, after: string) {
  const title = String(body.title ?? '').trim() || '未命名'
  return ok({ image_url: picture(600, 800, before + title + after) }, '生成成功')
}

function storeCover({ store }: Call, type: string, bytes: Uint8Array<ArrayBuffer>) {
  const path = keepPicture(store, type, bytes)
  return ok({ image_url: path, url: path }, '上传成功')
}
