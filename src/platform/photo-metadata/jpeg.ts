import { textAt, orientationOnly } from './exif'

const marker = 0xff
const startOfScan = 0xda
const endOfImage = 0xd9
const exifSegment = 0xe1

const isRestartMarker = (kind: number) => kind >= 0xd0 && kind <= 0xd7
/**
 * A JPEG file consists of segments. Each begins with the byte 0xff (`marker`) and a byte for its kind. In most
 * segments, a length and content follow. Returns true for the kinds without them.
 */
const hasNoContent = (kind: number) => kind <= 1 || isRestartMarker(kind)

/**
 * Segments of the kinds 0xe0 to 0xef contain data that programs have added, which is mostly metadata. Of these, only
 * the kinds in this list are needed to draw the picture, and only if their content begins with the given name.
 */
const neededNames: Record<number, string> = { 0xe0: 'JFIF\0', 0xe2: 'ICC_PROFILE\0', 0xee: 'Adobe' }

function isMetadata(bytes: Uint8Array, at: number) {
  const kind = bytes[at + 1]!
  const name = neededNames[kind]
  if (name) return textAt(bytes, at + 4, name.length) !== name
  return kind === 0xfe || (kind >= 0xe0 && kind < 0xf0)
}

function orientationSegment(segment: Uint8Array): Uint8Array[] {
  const orientation = segment[1] === exifSegment && orientationOnly(segment.subarray(4))
  return orientation ? [Uint8Array.of(marker, exifSegment, 0, orientation.length + 2, ...orientation)] : []
}

/**
 * In image data, the byte 0xff (`marker`) is followed by 0, by another 0xff, or by the number of a restart marker,
 * which stands between two parts of the image data. Any other number begins a new segment of the file.
 */
const isImageData = (next = 0) => next === 0 || next === marker || isRestartMarker(next)

function endOfScan(bytes: Uint8Array, from: number) {
  let at = bytes.indexOf(marker, from)
  while (at >= 0 && isImageData(bytes[at + 1])) at = bytes.indexOf(marker, at + 1)
  return at < 0 ? bytes.length : at
}

export const isJpeg = (bytes: Uint8Array) => textAt(bytes, 0, 2) === '\xff\xd8'

export function jpegWithoutMetadata(bytes: Uint8Array): Uint8Array[] {
  const parts = [bytes.subarray(0, 2)]
  for (let at = 2, end; at < bytes.length; at = end) {
    // Bytes between two segments belong to neither. Programs that draw the picture skip them, so they are left out.
    at = bytes.indexOf(marker, at)
    const kind = bytes[at + 1]
    if (at < 0 || kind === undefined) break
    if (kind === endOfImage) return [...parts, bytes.subarray(at, at + 2)]
    end = at + 1
    // Any number of marker bytes may precede a segment.
    if (kind === marker) continue
    end = at + 2
    if (hasNoContent(kind)) continue
    end += ((bytes[at + 2] ?? 0) << 8) | (bytes[at + 3] ?? 0)
    if (kind === startOfScan) end = endOfScan(bytes, end)
    const segment = bytes.subarray(at, end)
    parts.push(...(isMetadata(bytes, at) ? orientationSegment(segment) : [segment]))
  }
  return parts
}
