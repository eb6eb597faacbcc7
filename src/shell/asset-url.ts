import { SERVICE_ORIGIN } from '@/api/origin'

const complete = /^(?:data:|\/\/|https?:\/\/|blob:|file:|wxfile:|_doc\/|_www\/|\/static)/

/** The full address of a picture or sound as the service names it; the empty text when there is none. */
export function resolveAssetUrl(path: unknown): string {
  if (typeof path !== 'string' || !path) return ''
  return complete.test(path) ? path : `${SERVICE_ORIGIN}/${path.replace(/^\//, '')}`
}
