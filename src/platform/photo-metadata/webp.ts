import { bytesOf, textAt, turnOnly } from './turn'

const drawn = ['VP8X', 'VP8 ', 'VP8L', 'ALPH', 'ICCP', 'ANIM', 'ANMF']
/** What the first chunk of a longer file says of the others. */
const hasExif = 8
const hasXmp = 4

const sized = (size: number) => new Uint8Array(Uint32Array.of(size).buffer)

export const isWebp = (bytes: Uint8Array) => textAt(bytes, 0, 4) === 'RIFF' && textAt(bytes, 8, 4) === 'WEBP'

export function drawnInWebp(bytes: Uint8Array): Uint8Array[] {
  const chunks: Uint8Array[] = []
  const view = new DataView(bytes.buffer)
  let turn: Uint8Array | undefined
  for (let at = 12, end; at + 8 <= bytes.length; at = end) {
    const kind = textAt(bytes, at, 4)
    const size = view.getUint32(at + 4, true)
    end = at + 8 + size + (size % 2)
    if (kind === 'EXIF') turn = turnOnly(bytes.subarray(at + 8, end))
    else if (drawn.includes(kind)) chunks.push(bytes.slice(at, end))
  }
  const [first] = chunks
  if (first && textAt(first, 0, 4) === 'VP8X') {
    first[8]! &= ~(hasExif | hasXmp)
    if (turn) {
      first[8]! |= hasExif
      chunks.push(bytesOf('EXIF'), sized(turn.length), turn)
    }
  }
  const size = chunks.reduce((sum, chunk) => sum + chunk.length, 'WEBP'.length)
  return [bytesOf('RIFF'), sized(size), bytesOf('WEBP'), ...chunks]
}
