const mega = 1024 * 1024
export const mostPhotos = 9
export const photoTypes = ['image/jpeg', 'image/png', 'image/webp']

interface File {
  type: string
  size: number
}

/** Of these files those that join the photos of a draft, and why others cannot. */
export function admitPhotos<T extends File>(held: readonly File[], files: readonly T[]) {
  const admitted: T[] = []
  let message = ''
  let total = held.reduce((sum, { size }) => sum + size, 0)
  for (const file of files) {
    if (held.length + admitted.length === mostPhotos) {
      message = `最多可添加 ${mostPhotos} 张图片。`
      break
    }
    const reason = reasonAgainst(file, total)
    if (reason) message = reason
    else {
      admitted.push(file)
      total += file.size
    }
  }
  return { admitted, message }
}

function reasonAgainst({ type, size }: File, total: number) {
  if (!photoTypes.includes(type)) return '请选择 JPG、PNG 或 WebP 图片。'
  if (!size || size > 5 * mega) return '单张图片需在 5 MB 以内。'
  return total + size > 7 * mega ? '图片合计需在 7 MB 以内。' : ''
}
