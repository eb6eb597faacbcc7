import { parseUrl } from '@/platform/address'

/** The parameter that tells the service's web pages that they are shown inside the app. */
const marker = 'h5id=app'

function withAppMarker(url: string) {
  if (!url || /[?&]h5id=/.test(url)) return url
  // If `#` begins a route, such as `#/rank?top=1`, add `h5id=app` at the end of the address. If `#` begins an anchor
  // within the page, such as `#part`, add `h5id=app` before the `#`.
  const [, address = url, anchor = ''] = /^([^#]*)(#(?!\/).*)$/s.exec(url) ?? []
  return `${address}${address.includes('?') ? '&' : '?'}${marker}${anchor}`
}

/**
 * Adds `h5id=app` to a link, so that the web page knows that the app shows it. Returns null if the link does not lead
 * to a web page.
 */
export function urlWithAppMarker(url: string | undefined): URL | null {
  if (!url || !/^https?:\/\//i.test(url.trim()) || !parseUrl(url)) return null
  return new URL(withAppMarker(url.trim()))
}
