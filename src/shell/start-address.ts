import { parseAddress } from '@/platform/address'
import { pageEntry, reLaunch } from '@/platform/pages'
import { openLink } from './link-router'
import { pageTable } from './page-table'

/**
 * Opens what an address names: at the start, after a reload, or typed into the browser. What is no page is a link,
 * which opens above the home tab, so that the way back stays; a link that opens nothing leaves the home tab.
 */
export async function openStartAddress(address: string) {
  const { path, query } = parseAddress(address)
  if (pageEntry(path)) return reLaunch(path, query)
  await reLaunch(pageTable[0]!.path)
  const link = address.replace(/^#/, '')
  if (link.replace(/^\/+/, '')) openLink(link)
}

/** The website's links reach the app as paths too. They move behind the hash, where the app keeps its addresses. */
export function startAddress(): string {
  const { hash, pathname, search } = location
  const root = import.meta.env.BASE_URL
  const path = pathname.replace(/index\.html$/, '')
  if (path.length <= root.length) return hash
  const address = hash || `#/${path.slice(root.length)}${search}`
  history.replaceState(history.state, '', `${root}${address}`)
  return address
}
