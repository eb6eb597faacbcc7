import { navigateBack, pageStack, reLaunch, redirectTo, topPage, type OpenPage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { readRecord } from './record'
import { minorModeState } from './state'

const discoverPage = '/pages/discover/discover'
const articleTab = `${discoverPage}?tab=article`
const accountPages = [
  '/pages/login/login',
  '/pages/register/register',
  '/pages/forgot-password/forgot-password',
]

export const ALLOWED_EXACT = [discoverPage, '/pages/profile/profile', ...accountPages]
export const ALLOWED_PREFIX = ['/pages/article-detail/', '/pages/articles/']

export const isAllowed = (path: string) =>
  !path || ALLOWED_EXACT.includes(path) || ALLOWED_PREFIX.some((prefix) => path.startsWith(prefix))

const pathOf = (page?: OpenPage) => (page ? `/${page.entry.path}` : '')

/** No content of the app: its update, and the agreement that an account page shows. */
const isNeeded = (path: string) =>
  path === '/pages/update/update-modal' ||
  (path === '/pages/webview/webview' && accountPages.includes(pathOf(pageStack.at(-2))))

function isTopAllowed() {
  const page = topPage()
  const path = pathOf(page)
  const isOtherTab = path === discoverPage && (page?.query.tab ?? 'article') !== 'article'
  return !isOtherTab && (isAllowed(path) || isNeeded(path))
}

export async function goDiscoverArticle() {
  try {
    setStorage('__pending_discover_tab', 'article')
  } catch {
    // The address below names the tab as well.
  }
  await redirectTo(articleTab)
    .catch(() => reLaunch(articleTab))
    .catch(() => {})
}

/** Leaves a page that youth mode does not allow. */
export function enforceRouteNow() {
  if (minorModeState.on && !isTopAllowed()) void goDiscoverArticle()
}

/**
 * Links and typed addresses lead to pages that the tab bar does not offer. Told of one before it is drawn, so that
 * nothing on it begins; true when the reader is still where the link was.
 */
export function turnsBack(): boolean {
  if (!minorModeState.on || isTopAllowed()) return false
  const isAbove = pageStack.length > 1
  void (isAbove ? navigateBack() : goDiscoverArticle())
  return isAbove
}

/** What the device has kept holds before anything is drawn; the rest of youth mode comes after the first page. */
export function restrictFirstPage() {
  minorModeState.on = Boolean(readRecord()?.on)
  enforceRouteNow()
}

/** For the home tab, on every show: true when a minor is sent to the articles instead. */
export function redirectMinorToArticles(): boolean {
  if (minorModeState.on) void goDiscoverArticle()
  return minorModeState.on
}
