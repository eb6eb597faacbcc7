import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { servicePictureUrl } from '@/shell/asset-url'

/**
 * Returns the URL from which the app shows the cover of a new work. A picture that is not uploaded yet may have a
 * `blob:` URL, which is returned unchanged.
 */
export const newCoverUrl = (cover: string) =>
  cover.startsWith('blob:') ? cover : servicePictureUrl(cover, LIVE_SERVICE_ORIGIN)
