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
export async function withoutNotes(photo: Blob): Promise<Blob> {
  const start = new Uint8Array(await photo.slice(0, 12).arrayBuffer())
  const drawn = kinds.find(([isOfKind]) => isOfKind(start))?.[1]
  if (!drawn) return photo
  const parts = drawn(new Uint8Array(await photo.arrayBuffer()))
  return new Blob(parts as BlobPart[], { type: photo.type })
}
