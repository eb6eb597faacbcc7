/** A file the app holds: picked, drawn or downloaded. */
export interface LocalFile {
  name: string
  type: string
  size: number
  /** Can be shown as it is, for as long as the app runs. */
  url: string
  blob: Blob
}

export const localFile = (blob: Blob, name: string): LocalFile => ({
  name,
  type: blob.type,
  size: blob.size,
  url: URL.createObjectURL(blob),
  blob,
})

/** Phone plugins take the contents of files as Base64. */
export function toBase64(blob: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
