import { isSameId } from '@/api/replies'
import { formatAddress, parseAddress, type PageQuery } from '@/platform/address'
import { navigateTo, redirectTo, topPage } from '@/platform/pages'
import { communityPaths, communityRoute, type CommunityTarget } from '@/shell/writing-community'
import { nativeLink } from './host/native-link'
import type { WritingPost } from './records'
import { session } from './session'
import type { View } from './view-table'

const kinds = ['manuscript', 'discussion', 'help', 'calls', 'guide'] as const
export type Kind = (typeof kinds)[number]

/** What a reader has done, by the name that the service has for it. */
export const activityKinds = ['posts', 'vote', 'favorite', 'like', 'comments', 'answers', 'qa']

/** Where a route leads: to a view, or to a page of the app around it. */
export type RouteTarget = { view: View; query: PageQuery } | { target: string; userId?: string }

export const sectionLink = (kind: Kind, query: Omit<CommunityTarget, 'kind'> = {}) =>
  communityRoute({ ...query, kind })

function viewOf(kind: Kind, query: PageQuery, isSignedIn: boolean): View | undefined {
  const { post, mine = '', compose } = query
  const composes = compose === '1' || (kind === 'discussion' && compose === 'answer' && post)
  const lists = !post && activityKinds.includes(mine)
  if (kind === 'calls') return 'calls/calls'
  if (kind === 'guide') return 'guide/guide'
  // Whoever is not signed in reads in the composer of discussions why it is closed.
  if (composes && (isSignedIn || kind === 'discussion')) return 'composer/composer'
  if (lists) return 'records/records'
  if (kind === 'manuscript') return 'manuscripts/manuscripts'
  if (kind === 'help') return post ? 'help/help-detail' : 'help/help-square'
  return post ? 'discussion/discussion' : undefined
}

/** The app lists discussions itself: without one of them their route leads back there, as an unknown one does. */
export function resolveRoute(route: string, isSignedIn = Boolean(session.token)): RouteTarget {
  const { path, query } = parseAddress(route)
  if (path === 'login') return { target: 'login' }
  if (path === 'search') return { target: 'calls-search' }
  const [, userId] = /^user\/([^/]+)$/.exec(path) ?? []
  if (userId) return { target: 'profile', userId }

  const named = Object.keys(communityPaths).find((kind) => communityPaths[kind] === `/${path}`)
  if (!named && path !== 'writing') return { target: 'close' }
  const kind = kinds.find((known) => known === (named ?? query.kind)) ?? 'manuscript'
  const view = viewOf(kind, query, isSignedIn)
  return view ? { view, query: { ...query, kind } } : { target: 'close' }
}

/** Opens a route above the current view, or in its place. */
export function openRoute(route: string, { replace = false } = {}) {
  const place = resolveRoute(route)
  if ('view' in place) return void (replace ? redirectTo : navigateTo)(place.view, place.query)
  const { target, ...fields } = place
  const isTold =
    target === 'close' ? nativeLink('close') : nativeLink('writing-navigation', { target, ...fields })
  // The website has these pages as well.
  if (!isTold) location[replace ? 'replace' : 'assign'](publicUrl(route))
}

/** Opens a page that is none of the community's, above it. */
export function openExternalPage(address: string) {
  const url = new URL(address, session.origin).href
  if (!nativeLink('writing-navigation', { target: 'activity-link', url }))
    window.open(url, '_blank', 'noopener,noreferrer')
}

/** Whoever is not signed in logs in first. */
export const openRouteOrLogin = (route: string) => openRoute(session.token ? route : '/login')
export const openComposer = (kind: Kind) => openRouteOrLogin(sectionLink(kind, { compose: 1 }))

/** What lies beneath the first view: the records in which it stands, or the app. */
export async function leaveFirstView() {
  const { kind, mine, scope, post } = topPage()?.query ?? {}
  openRoute(post && mine ? formatAddress('writing', { kind, mine, scope }) : '/', { replace: true })
}

/** For everybody, also outside the app. */
export const publicUrl = (route: string) => `${session.origin}/#${route}`

/** Opens a row in which a reader finds something that they have done. */
export const activityLink = (row: WritingPost, { mine, scope }: PageQuery) =>
  formatAddress('writing', {
    kind: row.kind,
    post: row.id,
    mine,
    scope: mine === 'qa' ? scope || 'circle' : null,
    answer: row.answer_id || null,
    reply: isSameId(row.reply_id, row.answer_id) ? null : row.reply_id || null,
  })
