import { session } from './session'

const picturePath = /^\/api\/writing_community\.php\?action=(post|answer)_image&\1=[1-9]\d*&index=\d+$/

/** Of posts and of answers; nothing may precede or follow. */
export const writingIsPostImagePath = (path: unknown) => typeof path === 'string' && picturePath.test(path)

/** The pictures that a post may show: those which the service itself keeps for posts. */
export function writingPostImageSources(layout: { images?: unknown } | null | undefined): string[] {
  const images: unknown[] = Array.isArray(layout?.images) ? layout.images : []
  const own = `${session.origin}/`
  return images.filter(
    (image): image is string =>
      typeof image === 'string' &&
      writingIsPostImagePath(image.startsWith(own) ? image.slice(session.origin.length) : image),
  )
}
