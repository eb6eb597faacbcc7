import { bytesOf, textAt, orientationOnly } from './exif'

const signature = '\x89PNG\r\n\x1a\n'
/**
 * Chunks that are optional in a PNG file, but change how the picture looks: transparency, colours, size and
 * animation. The names of all other needed chunks begin with a capital letter, by which `isNeeded` recognises them.
 */
const neededChunkKinds = 'tRNS cHRM gAMA iCCP sBIT sRGB cICP mDCV cLLI pHYs bKGD acTL fcTL fdAT'.split(' ')
const isNeeded = (kind: string) => /^[A-Z]/.test(kind) || neededChunkKinds.includes(kind)

function checksum(bytes: Uint8Array) {
  let sum = -1
  for (const byte of bytes) {
    sum ^= byte
    for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0)
  }
  return ~sum
}

function chunk(kind: string, data: Uint8Array) {
  const bytes = Uint8Array.of(0, 0, 0, 0, ...bytesOf(kind), ...data, 0, 0, 0, 0)
  const view = new DataView(bytes.buffer)
  view.setUint32(0, data.length)
  view.setInt32(bytes.length - 4, checksum(bytes.subarray(4, -4)))
  return bytes
}

export const isPng = (bytes: Uint8Array) => textAt(bytes, 0, 8) === signature

export function pngWithoutMetadata(bytes: Uint8Array): Uint8Array[] {
  const parts = [bytes.subarray(0, 8)]
  const view = new DataView(bytes.buffer)
  for (let at = 8, end; at + 8 <= bytes.length; at = end) {
    end = at + 12 + view.getUint32(at)
    const kind = textAt(bytes, at + 4, 4)
    const orientation = kind === 'eXIf' && orientationOnly(bytes.subarray(at + 8, end - 4))
    if (orientation) parts.push(chunk(kind, orientation))
    else if (isNeeded(kind)) parts.push(bytes.subarray(at, end))
    if (kind === 'IEND') break
  }
  return parts
}
