const orientationTag = 0x0112
// The beginning of EXIF data that has a single entry: the orientation.
const exifHeader = 'MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0'

export const bytesOf = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0))
export const textAt = (bytes: Uint8Array, at: number, length: number) =>
  String.fromCharCode(...bytes.subarray(at, at + length))

const prefix = 'Exif\0\0'

/**
 * Reduces the EXIF data of a photo to its orientation, without which the photo may be shown lying on its side.
 * Returns undefined if the data is broken or contains no orientation. The prefix `Exif` is kept if there is one,
 * because some programs require it.
 */
export function orientationOnly(exif: Uint8Array): Uint8Array | undefined {
  const start = textAt(exif, 0, prefix.length) === prefix ? prefix.length : 0
  const view = new DataView(exif.buffer, exif.byteOffset + start, exif.length - start)
  try {
    const isLittleEndian = view.getUint16(0) === 0x4949
    const directoryStart = view.getUint32(4, isLittleEndian)
    for (
      let left = view.getUint16(directoryStart, isLittleEndian), at = directoryStart + 2;
      left > 0;
      left--, at += 12
    )
      if (view.getUint16(at, isLittleEndian) === orientationTag)
        return Uint8Array.of(
          ...exif.subarray(0, start),
          ...bytesOf(exifHeader),
          ...[view.getUint16(at + 8, isLittleEndian), 0, 0, 0, 0, 0, 0],
        )
  } catch {
    // The data ends too early, so it is broken. Return undefined: the caller then removes all EXIF data from the
    // photo.
  }
}
