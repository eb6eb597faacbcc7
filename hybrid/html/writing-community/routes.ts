import { isSameId } from '@/api/replies'
import { formatAddress, parseAddress, type PageQuery } from '@/platform/address'
import { navigateTo, redirectTo, topPage } from '@/platform/pages'
import { COMMUNITY_KIND_PATHS, communityRoute, type CommunityTarget } from '@/shell/writing-community'
import { nativeLink } from './host/send-to-app'
import type { WritingPost } from './records'
import { session } from './session'
import type { ViewPath } from './view-table'

const kinds = ['manuscript', 'discussion', 'help', 'calls', 'guide'] as const
export type SectionKind = (typeof kinds)[number]

/**
 * The lists of what a user has done in the community, such as `vote` for their votes. The service uses the same
 * names.
 */
export const activityKinds = ['posts', 'vote', 'favorite', 'like', 'comments', 'answers', 'qa']

/** What a route opens: a view of the community, or a page of the app around it. */
export type RouteTarget = { view: ViewPath; query: PageQuery } | { target: string; userId?: string }

export const sectionLink = (kind: SectionKind, query: Omit<CommunityTarget, 'kind'> = {}) =>
  communityRoute({ ...query, kind })

function viewOf(kind: SectionKind, query: PageQuery, isSignedIn: boolean): ViewPath | undefined {
  const { post, mine = '', compose } = query
  const opensComposer = compose === '1' || (kind === 'discussion' && compose === 'answer' && post)
  const opensList = !post && activityKinds.includes(mine)
  if (kind === 'calls') return 'calls/calls'
  if (kind === 'guide') return 'guide/guide'
  // Guests can open the composer for discussions, which asks them to sign in. For other kinds of posts, guests see
  // the list instead of the composer.
  if (opensComposer && (isSignedIn || kind === 'discussion')) return 'composer/composer'
  if (opensList) return 'records/records'
  if (kind === 'manuscript') return 'manuscripts/manuscripts'
  if (kind === 'help') return post ? 'help/help-detail' : 'help/help-square'
  return post ? 'discussion/discussion' : undefined
}

/**
 * Finds out what a route opens. If the community has no view for the route, the target is `close`: the community
 * closes, and the user is back in the app. The list of discussions is such a route, because the app itself shows that
 * list.
 */
export function resolveRoute(route: string, isSignedIn = Boolean(session.token)): RouteTarget {
  const { path, query } = parseAddress(route)
  if (path === 'login') return { target: 'login' }
  if (path === 'search') return { target: 'calls-search' }
  const [, userId] = /^user\/([^/]+)$/.exec(path) ?? []
  if (userId) return { target: 'profile', userId }

  const namedKind = Object.keys(COMMUNITY_KIND_PATHS).find(
    (kind) => COMMUNITY_KIND_PATHS[kind] === `/${path}`,
  )
  if (!namedKind && path !== 'writing') return { target: 'close' }
  const kind = kinds.find((known) => known === (namedKind ?? query.kind)) ?? 'manuscript'
  const view = viewOf(kind, query, isSignedIn)
  return view ? { view, query: { ...query, kind } } : { target: 'close' }
}

/** Opens a route above the current view, or instead of it if `replace` is set. */
export function openRoute(route: string, { replace = false } = {}) {
  const destination = resolveRoute(route)
  if ('view' in destination)
    return void (replace ? redirectTo : navigateTo)(destination.view, destination.query)
  const { target, ...fields } = destination
  const isSent =
    target === 'close' ? nativeLink('close') : nativeLink('writing-navigation', { target, ...fields })
  // Without an app around it, the community runs on the website, which has a page for the same route.
  if (!isSent) location[replace ? 'replace' : 'assign'](publicUrl(route))
}

/**
 * Opens a web page that is not part of the community. In the app, the page opens on top of the community. On the
 * website, the page opens in a new tab.
 */
export function openExternalPage(address: string) {
  const url = new URL(address, session.origin).href
  if (!nativeLink('writing-navigation', { target: 'activity-link', url }))
    window.open(url, '_blank', 'noopener,noreferrer')
}

export const openRouteOrLogin = (route: string) => openRoute(session.token ? route : '/login')
export const openComposer = (kind: SectionKind) => openRouteOrLogin(sectionLink(kind, { compose: 1 }))

/**
 * Called when the user goes back from the first view. If this view shows a post from a list of the user's own posts,
 * votes or comments, that list opens. Otherwise the route `/` closes the community, and the user is back in the app.
 */
export async function leaveFirstView() {
  const { kind, mine, scope, post } = topPage()?.query ?? {}
  openRoute(post && mine ? formatAddress('writing', { kind, mine, scope }) : '/', { replace: true })
}

/** Returns the address of a route on the service's website, so that people without the app can open it, too. */
export const publicUrl = (route: string) => `${session.origin}/#${route}`

/**
 * Returns the route to a post in a list of the user's own posts, votes or comments. `mine` and `scope` name the list,
 * so that Back can return to it.
 */
export const activityLink = (row: WritingPost, { mine, scope }: PageQuery) =>
  formatAddress('writing', {
    kind: row.kind,
    post: row.id,
    mine,
    scope: mine === 'qa' ? scope || 'circle' : null,
    answer: row.answer_id || null,
    reply: isSameId(row.reply_id, row.answer_id) ? null : row.reply_id || null,
  })
