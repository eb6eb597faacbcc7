const turnTag = 0x0112
const head = 'MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0'

export const bytesOf = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0))
export const textAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

const prefix = 'Exif\0\0'

/**
 * What a camera has noted, reduced to how it was held: the picture has to be turned for that. It begins as it did, since
 * some programs read no other beginning. Undefined where it does not say so, or where nobody can read it.
 */
export function turnOnly(notes: Uint8Array): Uint8Array | undefined {
  const start = textAt(notes, 0, prefix.length) === prefix ? prefix.length : 0
  const view = new DataView(notes.buffer, notes.byteOffset + start, notes.length - start)
  try {
    const isLittle = view.getUint16(0) === 0x4949
    const first = view.getUint32(4, isLittle)
    for (let left = view.getUint16(first, isLittle), at = first + 2; left > 0; left--, at += 12)
      if (view.getUint16(at, isLittle) === turnTag)
        return Uint8Array.of(
          ...notes.subarray(0, start),
          ...bytesOf(head),
          ...[view.getUint16(at + 8, isLittle), 0, 0, 0, 0, 0, 0],
        )
  } catch {
    // Broken notes.
  }
}
