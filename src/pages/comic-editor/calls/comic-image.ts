import type { Id } from '@/api/records/reply'
import { resolveAssetUrl } from '@/shell/asset-url'

/** The host that keeps the service's pictures and can make them smaller. */
const storageHost: string = import.meta.env.VITE_PICTURE_HOST || ''

const withQuery = (url: string, query: string) => `${url}${url.includes('?') ? '&' : '?'}${query}`

export function resizeImageUrl(url: string | undefined, width: number): string {
  if (!url) return ''
  if (!storageHost || !url.includes(storageHost)) return url
  return withQuery(url, `x-oss-process=image/resize,w_${width},limit_0`)
}

/** Another version is another address: a picture that has changed is fetched again. */
export function addImageVersion(url: string | undefined, version?: Id | null): string {
  if (!url) return ''
  return (version ?? '') === '' ? url : withQuery(url, `_v=${version}`)
}

/** The address of a picture as the editor shows it: no wider than it has to be, and never an older one. */
export const comicImage = (
  url: string | undefined,
  { width = 0, version }: { width?: number; version?: Id } = {},
) => resolveAssetUrl(addImageVersion(width ? resizeImageUrl(url, width) : url, version))
