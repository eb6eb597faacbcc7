import { jpegWithoutMetadata, isJpeg } from './jpeg'
import { pngWithoutMetadata, isPng } from './png'
import { webpWithoutMetadata, isWebp } from './webp'

const formats = [
  [isJpeg, jpegWithoutMetadata],
  [isPng, pngWithoutMetadata],
  [isWebp, webpWithoutMetadata],
] as const

/**
 * Removes everything from a photo that is not needed to draw it. Cameras store where, when and with which device a
 * photo was taken, and some add a short video. Everybody who gets the photo could read that.
 */
export async function withoutMetadata(photo: Blob): Promise<Blob> {
  // If the phone can no longer read the photo, it is returned unchanged, and the error appears when it is shown or
  // sent.
  const bytes = new Uint8Array(await photo.arrayBuffer().catch(() => []))
  const removeMetadata = formats.find(([isOfKind]) => isOfKind(bytes))?.[1]
  return removeMetadata ? new Blob(removeMetadata(bytes) as BlobPart[], { type: photo.type }) : photo
}
