import { download } from '@/platform/http'

/**
 * Loads a picture so that its pixels can be read, even if it comes from another server. Returns undefined if that
 * fails.
 */
export async function loadImage(url: string, signal?: AbortSignal): Promise<HTMLImageElement | undefined> {
  const file = url ? await download({ url, signal }).catch(() => undefined) : undefined
  if (!file) return undefined
  const picture = new Image()
  const fileUrl = URL.createObjectURL(file.blob)
  picture.src = fileUrl
  const isDrawable = await picture.decode().then(
    () => true,
    () => false,
  )
  URL.revokeObjectURL(fileUrl)
  return isDrawable ? picture : undefined
}
