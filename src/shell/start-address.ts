import { parseAddress } from '@/platform/address'
import { pageEntry, reLaunch } from '@/platform/pages'
import { openLink } from './link-router'
import { pageTable } from './page-table'

/**
 * Opens the page to which an address belongs: at the start of the app, after a reload, or when the user edits the
 * address in the browser. Other addresses are treated as links and open above the home tab, so that the user can go
 * back to it.
 */
export async function openStartAddress(address: string) {
  const { path, query } = parseAddress(address)
  if (pageEntry(path)) return reLaunch(path, query)
  await reLaunch(pageTable[0]!.path)
  const link = address.replace(/^#/, '')
  if (link.replace(/^\/+/, '')) openLink(link)
}

/**
 * Returns the address with which the app was opened, such as `#/novel/12`. Links on the website may use a path
 * instead, such as `/novel/12`: it is moved behind the hash, where the app keeps its addresses.
 */
export function startAddress(): string {
  const { hash, pathname, search } = location
  const root = import.meta.env.BASE_URL
  const path = pathname.replace(/index\.html$/, '')
  if (path.length <= root.length) return hash
  const address = hash || `#/${path.slice(root.length)}${search}`
  history.replaceState(history.state, '', `${root}${address}`)
  return address
}
