import { LIVE_SERVICE_ORIGIN, SERVICE_ORIGIN } from '@/api/origin'

const completeUrlPattern = /^(?:data:|\/\/|https?:\/\/|blob:|file:|wxfile:|_doc\/|_www\/|\/static)/

/**
 * Returns the full address of a picture or sound, which the service sends as a path such as `uploads/a.png`. Returns
 * an empty text if there is none.
 */
export const resolveAssetUrl = (path: unknown) => assetUrl(path, SERVICE_ORIGIN)

/**
 * Like `resolveAssetUrl`, for pictures that always come from the live service, even if the app uses a test host.
 * Examples are the pictures of articles and worlds.
 */
export const worldAssetUrl = (path: unknown) => assetUrl(path, LIVE_SERVICE_ORIGIN)

function assetUrl(path: unknown, origin: string): string {
  if (typeof path !== 'string' || !path) return ''
  return completeUrlPattern.test(path) ? path : `${origin}/${path.replace(/^\//, '')}`
}

/**
 * Returns the full address of a picture from the service, such as a cover, an avatar or a picture inside an article.
 * For these pictures, a path such as `/static/a.png` is a file on the service. `resolveAssetUrl` would look for it in
 * the app.
 */
export function servicePictureUrl(path: unknown, origin = SERVICE_ORIGIN): string {
  if (typeof path !== 'string' || !path) return ''
  return /^(data:image\/|https?:\/\/|\/\/)/i.test(path) ? path : `${origin}/${path.replace(/^\//, '')}`
}

/**
 * Returns a colour or gradient that the service has sent. Returns undefined for values that could load something from
 * the network, such as `url(…)`.
 */
export const safeBackground = (value: unknown): string | undefined =>
  typeof value === 'string' && /^[\w\s#%.,()-]+$/.test(value) && !/url|image|element|attr|var/i.test(value)
    ? value
    : undefined
