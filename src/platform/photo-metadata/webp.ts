import { bytesOf, textAt, orientationOnly } from './exif'

const neededChunkKinds = ['VP8X', 'VP8 ', 'VP8L', 'ALPH', 'ICCP', 'ANIM', 'ANMF']
/** Bits in the first chunk of a file, which say what metadata the file contains. */
const exifFlag = 8
const xmpFlag = 4

const sizeBytes = (size: number) => new Uint8Array(Uint32Array.of(size).buffer)

export const isWebp = (bytes: Uint8Array) => textAt(bytes, 0, 4) === 'RIFF' && textAt(bytes, 8, 4) === 'WEBP'

export function webpWithoutMetadata(bytes: Uint8Array): Uint8Array[] {
  const chunks: Uint8Array[] = []
  const view = new DataView(bytes.buffer)
  let orientation: Uint8Array | undefined
  for (let at = 12, end; at + 8 <= bytes.length; at = end) {
    const kind = textAt(bytes, at, 4)
    const size = view.getUint32(at + 4, true)
    end = at + 8 + size + (size % 2)
    if (kind === 'EXIF') orientation = orientationOnly(bytes.subarray(at + 8, end))
    else if (neededChunkKinds.includes(kind)) chunks.push(bytes.slice(at, end))
  }
  const [first] = chunks
  if (first && textAt(first, 0, 4) === 'VP8X') {
    first[8]! &= ~(exifFlag | xmpFlag)
    if (orientation) {
      first[8]! |= exifFlag
      chunks.push(bytesOf('EXIF'), sizeBytes(orientation.length), orientation)
    }
  }
  const size = chunks.reduce((sum, chunk) => sum + chunk.length, 'WEBP'.length)
  return [bytesOf('RIFF'), sizeBytes(size), bytesOf('WEBP'), ...chunks]
}
