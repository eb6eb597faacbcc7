import { parseUrl } from '@/platform/address'

const isThisMachine = (host: string) => ['localhost', '127.0.0.1', '[::1]'].includes(host)

/**
 * Where the page of a call for submissions may lie: on the service, in the community, or elsewhere behind a safe line.
 * Empty for every other link.
 */
export function callTargetUrl(value: unknown): string {
  const link = String(value ?? '').trim()
  if (/[\s\\\u0000-\u001f]/.test(link)) return ''
  if (/^(\/(?!\/)|#\/)/.test(link)) return link
  const url = /^https?:/i.test(link) ? parseUrl(link) : undefined
  if (!url || url.username || url.password) return ''
  const isSafe =
    url.protocol === 'https:' || (isThisMachine(location.hostname) && isThisMachine(url.hostname))
  return isSafe ? url.href : ''
}
