const megabyte = 1024 * 1024
export const maxPhotos = 9
export const photoTypes = ['image/jpeg', 'image/png', 'image/webp']

interface PhotoFile {
  type: string
  size: number
}

/** Returns those of the chosen files that can be added to a draft, and a message if some were rejected. */
export function admitPhotos<T extends PhotoFile>(existingPhotos: readonly PhotoFile[], files: readonly T[]) {
  const admitted: T[] = []
  let message = ''
  let totalSize = existingPhotos.reduce((sum, { size }) => sum + size, 0)
  for (const file of files) {
    if (existingPhotos.length + admitted.length === maxPhotos) {
      message = `最多可添加 ${maxPhotos} 张图片。`
      break
    }
    const reason = rejectionReason(file, totalSize)
    if (reason) message = reason
    else {
      admitted.push(file)
      totalSize += file.size
    }
  }
  return { admitted, message }
}

function rejectionReason({ type, size }: PhotoFile, total: number) {
  if (!photoTypes.includes(type)) return '请选择 JPG、PNG 或 WebP 图片。'
  if (!size || size > 5 * megabyte) return '单张图片需在 5 MB 以内。'
  return total + size > 7 * megabyte ? '图片合计需在 7 MB 以内。' : ''
}
