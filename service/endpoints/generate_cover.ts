import { ok, Refusal, type Call, type Endpoint } from '../call.ts'
import { cropPicture, isPicture, picture } from '../pictures.ts'

export const generateCover: Endpoint = {
  ai_generate: (call) => drawn(call, '·'),
  default_generate: (call) => drawn(call, ''),

  upload: async (call) => {
    const { type, bytes } = await uploaded(call.body.cover)
    return kept(call, type, bytes)
  },

  upload_crop: async (call) => {
    const { type, bytes } = await uploaded(call.body.image)
    const cropped = cropPicture(bytes, type, JSON.parse(call.body.cropRect ?? 'null'))
    if (!cropped) throw new Refusal('裁剪范围无效')
    return kept(call, 'image/svg+xml', new TextEncoder().encode(cropped))
  },
}

function drawn({ body }: Call, mark: string) {
  const title = String(body.title ?? '').trim() || '未命名'
  return ok({ image_url: picture(600, 800, mark + title + mark) }, '生成成功')
}

async function uploaded(file: unknown) {
  const bytes = file instanceof File ? new Uint8Array(await file.arrayBuffer()) : undefined
  if (!bytes || !isPicture(bytes)) throw new Refusal('请上传 JPG、PNG、GIF 或 WebP 格式的图片')
  return { type: (file as File).type, bytes }
}

function kept({ store }: Call, type: string, bytes: Uint8Array<ArrayBuffer>) {
  const ending = type.replace(/^image\//, '').replace(/\+.*$/, '')
  const path = `/uploads/covers/${crypto.randomUUID()}.${ending}`
  store.uploads[path] = { type, bytes }
  return ok({ image_url: path, url: path }, '上传成功')
}
