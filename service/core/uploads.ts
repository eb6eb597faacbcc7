import { Refusal, type Store } from './call.ts'
import { isPicture } from './pictures.ts'

/** Reads an uploaded file from a form field. Refuses the request if the file is not a picture. */
export async function pictureIn(field: unknown) {
  const bytes = field instanceof File ? new Uint8Array(await field.arrayBuffer()) : undefined
  if (!bytes || !isPicture(bytes)) throw new Refusal('请上传 JPG、PNG、GIF 或 WebP 格式的图片')
  return { type: (field as File).type, bytes }
}

export function keepPicture(store: Store, type: string, bytes: Uint8Array<ArrayBuffer>) {
  const ending = type.replace(/^image\//, '').replace(/\+.*$/, '')
  const path = `/uploads/covers/${crypto.randomUUID()}.${ending}`
  store.uploads[path] = { type, bytes }
  return path
}
