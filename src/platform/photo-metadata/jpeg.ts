import { textAt, turnOnly } from './turn'

const mark = 0xff
const startOfScan = 0xda
const endOfPicture = 0xd9
const exif = 0xe1

const isCounter = (kind: number) => kind >= 0xd0 && kind <= 0xd7
/** Any number of marks may stand before a segment; some kinds have nothing behind their mark. */
const isBare = (kind: number) => kind <= 1 || isCounter(kind)

/** What programs add to a picture, by the kind of segment, and yet is needed to draw it: its kind and its colours. */
const drawn: Record<number, string> = { 0xe0: 'JFIF\0', 0xe2: 'ICC_PROFILE\0', 0xee: 'Adobe' }

/** Whether a segment only tells something about the picture. */
function isNote(bytes: Uint8Array, at: number) {
  const kind = bytes[at + 1]!
  const name = drawn[kind]
  if (name) return textAt(bytes, at + 4, name.length) !== name
  return kind === 0xfe || (kind >= 0xe0 && kind < 0xf0)
}

function turnIn(segment: Uint8Array): Uint8Array[] {
  const turn = segment[1] === exif && turnOnly(segment.subarray(4))
  return turn ? [Uint8Array.of(mark, exif, 0, turn.length + 2, ...turn)] : []
}

/** Within the drawn part, what looks like the mark of a segment is followed by a zero, a counter or the mark itself. */
const isDrawn = (next = 0) => next === 0 || next === mark || isCounter(next)

function endOfScan(bytes: Uint8Array, from: number) {
  let at = bytes.indexOf(mark, from)
  while (at >= 0 && isDrawn(bytes[at + 1])) at = bytes.indexOf(mark, at + 1)
  return at < 0 ? bytes.length : at
}

export const isJpeg = (bytes: Uint8Array) => textAt(bytes, 0, 2) === '\xff\xd8'

export function drawnInJpeg(bytes: Uint8Array): Uint8Array[] {
  const parts = [bytes.subarray(0, 2)]
  for (let at = 2, end; at < bytes.length; at = end) {
    // Between segments, whatever belongs to none is passed over by those who draw the picture.
    at = bytes.indexOf(mark, at)
    const kind = bytes[at + 1]
    if (at < 0 || kind === undefined) break
    if (kind === endOfPicture) return [...parts, bytes.subarray(at, at + 2)]
    end = at + 1
    if (kind === mark) continue
    end = at + 2
    if (isBare(kind)) continue
    end += ((bytes[at + 2] ?? 0) << 8) | (bytes[at + 3] ?? 0)
    if (kind === startOfScan) end = endOfScan(bytes, end)
    const segment = bytes.subarray(at, end)
    parts.push(...(isNote(bytes, at) ? turnIn(segment) : [segment]))
  }
  return parts
}
