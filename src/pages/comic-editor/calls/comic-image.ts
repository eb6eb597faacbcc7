import type { Id } from '@/api/records/reply'
import { resolveAssetUrl } from '@/shell/asset-url'

/** The host of the service's image storage, which can resize images on request. */
const storageHost: string = import.meta.env.VITE_PICTURE_HOST || ''

const withQuery = (url: string, query: string) => `${url}${url.includes('?') ? '&' : '?'}${query}`

export function resizeImageUrl(url: string | undefined, width: number): string {
  if (!url) return ''
  if (!storageHost || !url.includes(storageHost)) return url
  return withQuery(url, `x-oss-process=image/resize,w_${width},limit_0`)
}

/** Adds the version to the URL of an image, so that the browser loads the image again after it has changed. */
export function addImageVersion(url: string | undefined, version?: Id | null): string {
  if (!url) return ''
  return (version ?? '') === '' ? url : withQuery(url, `_v=${version}`)
}

/** Returns the URL of a picture as the editor shows it. Pictures on the storage host are resized to `width`. */
export const comicImageUrl = (
  url: string | undefined,
  { width = 0, version }: { width?: number; version?: Id } = {},
) => resolveAssetUrl(addImageVersion(width ? resizeImageUrl(url, width) : url, version))
