import { drawnInJpeg, isJpeg } from './jpeg'
import { drawnInPng, isPng } from './png'
import { drawnInWebp, isWebp } from './webp'

const kinds = [
  [isJpeg, drawnInJpeg],
  [isPng, drawnInPng],
  [isWebp, drawnInWebp],
] as const

/**
 * Cameras note in a photo where, when and with which device it was taken, and some hide a short film behind it. Everybody
 * who is shown the photo could read that: only what it takes to draw it stays.
 */
export async function withoutMetadata(photo: Blob): Promise<Blob> {
  // What the phone no longer has cannot be sent either: whoever shows it finds out.
  const bytes = new Uint8Array(await photo.arrayBuffer().catch(() => []))
  const drawn = kinds.find(([isOfKind]) => isOfKind(bytes))?.[1]
  return drawn ? new Blob(drawn(bytes) as BlobPart[], { type: photo.type }) : photo
}
