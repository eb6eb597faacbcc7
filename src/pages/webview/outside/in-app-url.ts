import { parseUrl } from '@/platform/address'

/** Tells the web pages of the service that they are shown inside the app. */
const marker = 'h5id=app'

function withAppMarker(url: string) {
  if (!url || /[?&]h5id=/.test(url)) return url
  // If `#` begins a route, such as `#/rank?top=1`, add `h5id=app` at the end of the address. If `#` begins an anchor
  // within the page, such as `#part`, add `h5id=app` before the `#`.
  const [, address = url, anchor = ''] = /^([^#]*)(#(?!\/).*)$/s.exec(url) ?? []
  return `${address}${address.includes('?') ? '&' : '?'}${marker}${anchor}`
}

/** Returns the address to open for a link, or null if it does not lead to a web page. */
export function inAppUrl(url: string | undefined): URL | null {
  if (!url || !/^https?:\/\//i.test(url.trim()) || !parseUrl(url)) return null
  return new URL(withAppMarker(url.trim()))
}
