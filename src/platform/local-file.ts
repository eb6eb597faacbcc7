/**
 * A file that the user has picked, or that the app has drawn or downloaded. To show it as an image, use `useObjectUrl`:
 * a URL keeps the file in memory until it is released.
 */
export interface LocalFile {
  name: string
  type: string
  size: number
  blob: Blob
}

export const createLocalFile = (blob: Blob, name: string): LocalFile => ({
  name,
  type: blob.type,
  size: blob.size,
  blob,
})

/** Encodes a file as Base64, the only form in which the phone's plugins accept files. */
export function toBase64(blob: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
