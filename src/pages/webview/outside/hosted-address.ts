import { parseUrl } from '@/platform/address'

/** The service's pages read this as the sign that they are shown inside the app. */
const marker = 'h5id=app'

function withAppMarker(url: string) {
  if (!url || /[?&]h5id=/.test(url)) return url
  // A fragment that is a route has a query of its own; any other one names a place on the page.
  const [, address = url, place = ''] = /^([^#]*)(#(?!\/).*)$/s.exec(url) ?? []
  return `${address}${address.includes('?') ? '&' : '?'}${marker}${place}`
}

/** Only the web is shown inside the app; anything else gives null. */
export function webAddress(url: string | undefined): URL | null {
  if (!url || !/^https?:\/\//i.test(url.trim()) || !parseUrl(url)) return null
  return new URL(withAppMarker(url.trim()))
}
