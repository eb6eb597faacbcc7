import { parseAddress } from '@/platform/address'
import { navigateTo, pageEntry, reLaunch } from '@/platform/pages'
import { communityRouteOf, openLink } from './link-router'
import { pageTable } from './page-table'

/**
 * Opens the page that an address names. Called at the start of the app, after a reload, and when the user edits the
 * address in the browser.
 *
 * An address that names no page of the app is treated as a link. It opens above the home tab, so that the user can go
 * back to that tab.
 */
export async function openStartAddress(address: string) {
  const { path, query } = parseAddress(address)
  // Invitation links have the short path `register`.
  const page = path === 'register' ? 'pages/register/register' : path
  if (pageEntry(page)) return reLaunch(page, query)
  await reLaunch(pageTable[0]!.path)
  // Users are rewarded if others visit an article that they have shared. The link contains their code for this, which
  // `openLink` would drop.
  const [, id] = /^article\/(\d+)$/.exec(path) ?? []
  if (id && query.share)
    return void navigateTo('/pages/article-detail/article-detail', { id, share: query.share })
  const link = address.replace(/^#/, '')
  // Guests can read the posts that others share with them, but have no posts of their own.
  const requireAuth = !communityRouteOf(link) || Boolean(query.mine)
  if (link.replace(/^\/+/, '')) openLink(link, { requireAuth })
}

/**
 * Returns the address with which the app was opened, such as `#/novel/12`. Links on the website may use the path
 * `/novel/12` instead. Such a path is moved behind the hash, where the app keeps its addresses.
 */
export function normalizeStartAddress(): string {
  const { hash, pathname, search } = location
  const root = import.meta.env.BASE_URL
  const path = pathname.replace(/index\.html$/, '')
  if (path.length <= root.length) return hash
  const address = hash || `#/${path.slice(root.length)}${search}`
  history.replaceState(history.state, '', `${root}${address}`)
  return address
}
