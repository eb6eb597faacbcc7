import { download } from '@/platform/http'

/** A picture whose pixels may be read, wherever it lies; undefined where it cannot be had. */
export async function loadPicture(url: string, signal?: AbortSignal): Promise<HTMLImageElement | undefined> {
  const file = url ? await download({ url, signal }).catch(() => undefined) : undefined
  if (!file) return undefined
  const picture = new Image()
  picture.src = file.url
  const isDrawable = await picture.decode().then(
    () => true,
    () => false,
  )
  URL.revokeObjectURL(file.url)
  return isDrawable ? picture : undefined
}
