import { LIVE_SERVICE_ORIGIN, SERVICE_ORIGIN } from '@/api/origin'
import { isMissingId } from '@/api/replies'
import { decodeIfPossible, formatAddress, type QueryValues } from '@/platform/address'
import { navigateTo, switchTab } from '@/platform/pages'
import { openExternal } from '@/platform/system'
import { hasLoginToken } from './login-gates'
import { pageTable } from './page-table'
import { WEB_PATH_ROUTES, WEB_PATTERN_ROUTES } from './web-paths'
import { communityRoute, type CommunityTarget } from './writing-community'

/** The address of the website. It stays the same if the app uses a test host for the service. */
export const WEBSITE_ORIGIN = LIVE_SERVICE_ORIGIN
const websiteHost = new URL(WEBSITE_ORIGIN).host.toLowerCase()
/**
 * The second host of the website; links may contain either host. By default, it is the first host without `www`. Only
 * `www` is removed, because the login is sent to both hosts: the owner of `name.com.cn` does not own `com.cn`.
 */
const websiteDomain: string = import.meta.env.VITE_WEBSITE_DOMAIN || websiteHost.replace(/^www\./, '')
const OWN_WEB_HOSTS = [websiteHost, websiteDomain.toLowerCase()]
const ownOrigins = [SERVICE_ORIGIN, WEBSITE_ORIGIN, ...OWN_WEB_HOSTS.map((host) => `https://${host}`)]
/** Whether a page comes from the service or from its website. Only such pages are told who is signed in. */
export const isOwnOrigin = (origin: string) =>
  ownOrigins.some((own) => own.toLowerCase() === origin.toLowerCase())

const loginPage = '/pages/login/login'
const webViewPage = '/pages/webview/webview'
const TAB_PAGE_PATHS = new Set(
  pageTable.filter(({ tabIndex }) => tabIndex !== undefined).map(({ path }) => `/${path}`),
)

interface LinkOptions {
  /** Whether guests have to log in before a web page or the writing community opens. True by default. */
  requireAuth?: boolean
}

function openPage(path: string, query?: QueryValues) {
  navigateTo(path, query).catch(() => {
    // Ignores links to pages that do not exist.
  })
}

/** Returns path and query of a link to our own website, such as `/novel/12?x=1`. Returns null for all other links. */
export function normalizeOwnLink(url: unknown): string | null {
  const link = typeof url === 'string' ? url.trim() : ''
  if (link.startsWith('#/')) return link.slice(1)
  if (link.startsWith('/')) return link
  const [, host = '', path, query = '', fragment = ''] =
    /^https?:\/\/([^/?#]*)([^?#]*)(\?[^#]*)?(#.*)?$/is.exec(link) ?? []
  if (!OWN_WEB_HOSTS.includes(host.toLowerCase())) return null
  return fragment.startsWith('#/') ? fragment.slice(1) : (path || '/') + query
}

const patternRoutes = WEB_PATTERN_ROUTES.map(([pattern, page, fixedQuery]) => {
  const source = pattern.replace(/:(\w+)/g, '(?<$1>\\d+)').replace(/\*(\w+)/g, '(?<$1>[^/]+)')
  return { path: new RegExp(`^${source}$`), page, fixedQuery }
})

function routeOfPattern(path: string) {
  for (const { path: pattern, page, fixedQuery } of patternRoutes) {
    const match = pattern.exec(path)
    if (!match) continue
    const captured = Object.entries(match.groups ?? {}).map(([key, value]) => [key, decodeIfPossible(value)])
    return formatAddress(page.slice(1), { ...Object.fromEntries(captured), ...fixedQuery })
  }
  return null
}

/** Returns the page of the app that a link leads to, with its query. Returns null if the app has no such page. */
export function resolveAppRoute(url: unknown): { route: string; isTab: boolean } | null {
  const link = normalizeOwnLink(url)
  if (link === null) return null
  const [address = '', query] = link.split(/\?(.*)/s)
  const path = address.replace(/\/+$/, '') || '/'
  const appRoute = (route: string, page = route) => ({ route, isTab: TAB_PAGE_PATHS.has(page) })

  if (path.startsWith('/pages/')) return appRoute(link, path)
  if (Object.hasOwn(WEB_PATH_ROUTES, path)) {
    const page = WEB_PATH_ROUTES[path]
    return page ? appRoute(query === undefined ? page : `${page}?${query}`, page) : null
  }
  const route = routeOfPattern(path)
  return route === null ? null : appRoute(route)
}

export const isCommunityRoute = (text: unknown): text is string =>
  typeof text === 'string' && /^\/writing(?:\/(?:manuscripts|help|calls))?(?:\?[^#]*)?$/.test(text)

/**
 * Returns the route of the writing community that a link leads to, such as `/writing/help`. Returns an empty text for
 * all other links.
 */
export function communityRouteOf(url: unknown): string {
  if (typeof url !== 'string') return ''
  const onService = `${SERVICE_ORIGIN}/#/`
  const route = normalizeOwnLink(url) ?? (url.startsWith(onService) ? url.slice(onService.length - 1) : '')
  return isCommunityRoute(route) ? route : ''
}

/**
 * Opens a route of the writing community. Guests get the login page, unless `requireAuth` is false. If `route` is not
 * a route of the community, returns false and opens nothing.
 */
export function openCommunity(route: unknown, { requireAuth = true }: LinkOptions = {}): boolean {
  if (!isCommunityRoute(route)) return false
  if (requireAuth && !hasLoginToken()) openPage(loginPage)
  else openPage(webViewPage, { community: route, requireAuth: requireAuth ? 1 : null })
  return true
}

/**
 * Opens a list or a post of the writing community. `kind` is manuscript, help, calls (for submissions), discussion or
 * guide. The other fields of `target`, such as the id of a post, become the query of the route.
 */
export const openCommunityKind = (target: CommunityTarget, options?: LinkOptions): boolean =>
  openCommunity(communityRoute(target), options)

/**
 * Opens any link: a route of the writing community, a page of the app, or a web page inside the app. Links with
 * another scheme, such as `mailto:`, are passed to the system. Returns true if the link led to the community or to a
 * page of the app.
 */
export function openLink(url: unknown, options: LinkOptions & { title?: string } = {}): boolean {
  const link = typeof url === 'string' ? url.trim() : ''
  if (!link) return false
  if (openCommunity(communityRouteOf(link), options)) return true

  const page = resolveAppRoute(link)
  if (page?.isTab) switchTab(page.route).catch(() => {})
  else if (page) openPage(page.route)
  if (page) return true

  const ownPath = normalizeOwnLink(link)
  const address = /^https?:\/\//i.test(link) ? link : ownPath && WEBSITE_ORIGIN + ownPath
  const { title, requireAuth = true } = options
  if (!address) openExternal(link)
  else if (requireAuth && !hasLoginToken()) openPage(loginPage)
  else openPage(webViewPage, { url: address, title: title || null, requireAuth: requireAuth ? 1 : null })
  return false
}

export function openBannerItem(item?: { external_url?: unknown; article_id?: unknown } | null) {
  if (item?.external_url) openLink(item.external_url, { title: '详情' })
  else if (!isMissingId(item?.article_id))
    openPage('/pages/article-detail/article-detail', { id: String(item!.article_id) })
}

interface UserReference {
  user_id?: unknown
  uid?: unknown
  author_id?: unknown
  user?: { id?: unknown } | null
}

/**
 * Opens the home page of the user to whom a record, such as a comment, belongs. Returns false if the record has no
 * user id.
 */
export function openUserProfile(item?: UserReference | null, { tab }: { tab?: string } = {}): boolean {
  const ids = [item?.user_id, item?.uid, item?.author_id, item?.user?.id]
  const id = Number(ids.find((id) => !isMissingId(id)))
  if (!id) return false
  openPage('/pages/user-profile/user-profile', { id, tab: tab === 'community' ? tab : null })
  return true
}
