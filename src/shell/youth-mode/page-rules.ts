import { navigateBack, pageStack, reLaunch, redirectTo, topPage, type MountedPage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { readModeRecord } from './record'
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

const pathOf = (page?: MountedPage) => (page ? `/${page.entry.path}` : '')

/**
 * Pages that are allowed because they show no content of the app: the update page, and the user agreement when it is
 * opened from the login or registration page.
 */
const isAllowedException = (path: string) =>
  path === '/pages/update/update-modal' ||
  (path === '/pages/webview/webview' && accountPages.includes(pathOf(pageStack.at(-2))))

function isTopAllowed() {
  const page = topPage()
  const path = pathOf(page)
  const isOtherTab = path === discoverPage && (page?.query.tab ?? 'article') !== 'article'
  return !isOtherTab && (isAllowed(path) || isAllowedException(path))
}

export async function goDiscoverArticle() {
  try {
    setStorage('__pending_discover_tab', 'article')
  } catch {
    // The device is full, so the selected tab could not be stored. This does no harm, because the address below also
    // contains the tab.
  }
  await redirectTo(articleTab)
    .catch(() => reLaunch(articleTab))
    .catch(() => {})
}

export function enforceRouteNow() {
  if (minorModeState.on && !isTopAllowed()) void goDiscoverArticle()
}

/**
 * Closes a page that youth mode does not allow, before it is painted. Runs whenever a page opens, since links and
 * typed addresses can lead anywhere.
 *
 * Returns true if the user is back on the previous page, where a toast can explain why nothing has opened. Returns
 * false if the page is allowed. Also returns false if there was no previous page: the list of articles has opened
 * instead.
 */
export function goBackIfForbidden(): boolean {
  if (!minorModeState.on || isTopAllowed()) return false
  const hasPreviousPage = pageStack.length > 1
  void (hasPreviousPage ? navigateBack() : goDiscoverArticle())
  return hasPreviousPage
}

/**
 * Leaves the first page if youth mode is on and does not allow it. Uses the settings that are stored on the device,
 * because the rest of youth mode is only loaded after this page was painted.
 */
export function restrictFirstPage() {
  minorModeState.on = Boolean(readModeRecord()?.on)
  enforceRouteNow()
}

/**
 * The home tab calls this whenever it is shown. If youth mode is on, opens the list of articles instead and returns
 * true.
 */
export function redirectMinorToArticles(): boolean {
  if (minorModeState.on) void goDiscoverArticle()
  return minorModeState.on
}
