import { parseUrl } from '@/platform/address'

const isThisMachine = (host: string) => ['localhost', '127.0.0.1', '[::1]'].includes(host)

/**
 * Returns the link of a call for submissions if it is safe to open: a path on the service's website, a route such as
 * `#/writing/calls`, or an HTTPS address without a login in it. Returns an empty text for all other links.
 */
export function callTargetUrl(value: unknown): string {
  const link = String(value ?? '').trim()
  if (/[\s\\\u0000-\u001f]/.test(link)) return ''
  if (/^(\/(?!\/)|#\/)/.test(link)) return link
  const url = /^https?:/i.test(link) ? parseUrl(link) : undefined
  if (!url || url.username || url.password) return ''
  // HTTP is only allowed during development, if the community and the link are both on the developer's own machine.
  const isSafe =
    url.protocol === 'https:' || (isThisMachine(location.hostname) && isThisMachine(url.hostname))
  return isSafe ? url.href : ''
}
