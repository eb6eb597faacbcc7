const startOfScan = 0xda
const endOfPicture = 0xd9
const exif = 0xe1
/** Any number of these may stand before a segment. */
const filling = 0xff

const textAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

/** Whether a segment of the file only tells something about the picture; its colour profile is needed to draw it. */
function isNote(bytes: Uint8Array, at: number) {
  const kind = bytes[at + 1]!
  if (kind === 0xe2) return textAt(bytes, at + 4, 11) !== 'ICC_PROFILE'
  return kind === 0xfe || (kind > 0xe0 && kind < 0xf0 && kind !== 0xee)
}

/** In place of such a segment: how the camera was held, where the picture has to be turned for it. */
function turnIn(bytes: Uint8Array, at: number): Uint8Array[] {
  if (bytes[at + 1] !== exif || textAt(bytes, at + 4, 4) !== 'Exif') return []
  const notes = new DataView(bytes.buffer, at + 10)
  const isLittle = notes.getUint16(0) === 0x4949
  const first = notes.getUint32(4, isLittle)
  const count = notes.getUint16(first, isLittle)
  const entries = Array.from({ length: count }, (_, place) => first + 2 + place * 12)
  const turn = entries.find((entry) => notes.getUint16(entry, isLittle) === 0x0112)
  if (turn === undefined) return []
  const head = new TextEncoder().encode('Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0')
  return [Uint8Array.of(0xff, exif, 0, 34, ...head, notes.getUint16(turn + 8, isLittle), 0, 0, 0, 0, 0, 0)]
}

/** Within the drawn part, what looks like the mark of a segment is followed by a zero, a counter or the mark itself. */
const isDrawn = (next = 0) => next === 0 || next === 0xff || (next >= 0xd0 && next <= 0xd7)

function endOfScan(bytes: Uint8Array, from: number) {
  let at = bytes.indexOf(0xff, from)
  while (at >= 0 && isDrawn(bytes[at + 1])) at = bytes.indexOf(0xff, at + 1)
  return at < 0 ? bytes.length : at
}

function partsOf(bytes: Uint8Array): Uint8Array[] {
  const parts = [bytes.subarray(0, 2)]
  const view = new DataView(bytes.buffer)
  for (let at = 2, end; at < bytes.length; at = end) {
    const kind = bytes[at + 1]
    if (bytes[at] !== 0xff) throw new Error('No segment')
    if (kind === endOfPicture) return [...parts, bytes.subarray(at, at + 2)]
    end = kind === filling ? at + 1 : at + 2 + view.getUint16(at + 2)
    if (kind === startOfScan) end = endOfScan(bytes, end)
    parts.push(...(isNote(bytes, at) ? turnIn(bytes, at) : [bytes.subarray(at, end)]))
  }
  return parts
}

/**
 * Cameras note in a photo where, when and with which device it was taken, and some hide a short film behind it. Everybody
 * who is shown the photo could read that: only what it takes to draw it stays.
 */
export async function withoutNotes(photo: Blob): Promise<Blob> {
  try {
    const [first, second] = new Uint8Array(await photo.slice(0, 2).arrayBuffer())
    if (first !== 0xff || second !== 0xd8) return photo
    const parts = partsOf(new Uint8Array(await photo.arrayBuffer()))
    return new Blob(parts as BlobPart[], { type: photo.type })
  } catch {
    // A damaged one goes as it is.
    return photo
  }
}
