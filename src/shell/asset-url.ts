import { BUILT_IN_ORIGIN, SERVICE_ORIGIN } from '@/api/origin'

const complete = /^(?:data:|\/\/|https?:\/\/|blob:|file:|wxfile:|_doc\/|_www\/|\/static)/

/** The full address of a picture or sound as the service names it; the empty text when there is none. */
export const resolveAssetUrl = (path: unknown) => assetUrl(path, SERVICE_ORIGIN)

/** The same for what never follows a test host: pictures of articles and worlds. */
export const worldAssetUrl = (path: unknown) => assetUrl(path, BUILT_IN_ORIGIN)

function assetUrl(path: unknown, origin: string): string {
  if (typeof path !== 'string' || !path) return ''
  return complete.test(path) ? path : `${origin}/${path.replace(/^\//, '')}`
}

/** Covers, and pictures inside an article, name every path from the origin that their page follows. */
export function resolveCoverUrl(path: unknown, origin = SERVICE_ORIGIN): string {
  if (typeof path !== 'string' || !path) return ''
  return /^(data:image\/|https?:\/\/|\/\/)/i.test(path) ? path : `${origin}/${path.replace(/^\//, '')}`
}

/** A colour or a gradient from the service; nothing that could load an address. */
export const safeBackground = (value: unknown): string | undefined =>
  typeof value === 'string' && /^[\w\s#%.,()-]+$/.test(value) && !/url|image|element|attr|var/i.test(value)
    ? value
    : undefined
