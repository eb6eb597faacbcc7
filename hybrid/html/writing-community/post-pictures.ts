import { session } from './session'

const picturePath = /^\/api\/writing_community\.php\?action=(post|answer)_image&\1=[1-9]\d*&index=\d+$/

/** Whether a path leads to a picture of a post or an answer. A path with additional parameters is rejected. */
export const writingIsPostImagePath = (path: unknown) => typeof path === 'string' && picturePath.test(path)

/**
 * Returns the addresses of the pictures in a post or an answer. Addresses that do not lead to such a picture on the
 * service, for example those of other websites, are left out.
 */
export function writingPostImageSources(layout: { images?: unknown } | null | undefined): string[] {
  const images: unknown[] = Array.isArray(layout?.images) ? layout.images : []
  const serviceUrl = `${session.origin}/`
  return images.filter(
    (image): image is string =>
      typeof image === 'string' &&
      writingIsPostImagePath(image.startsWith(serviceUrl) ? image.slice(session.origin.length) : image),
  )
}
