import type { Ref } from 'vue'
import type { Section } from '@/components/feed/frame/sections'
import type { FeedLinks } from '@/components/feed/feed-links'
import { navigateTo } from '@/platform/pages'
import { openSupportArticle } from '@/shell/documents'
import { openCommunityKind, openLink, openUserProfile } from '@/shell/link-router'
import { hasLoginToken } from '@/shell/login-gates'
import type { HomeRow } from '@/view-modules/feed/rows'

/** Reading needs no login. */
const forEverybody = { requireAuth: false }

/** Named in full: what this page leads to is loaded ahead. */
const pages: Record<string, string> = {
  article: '/pages/article-detail/article-detail',
  character: '/pages/character-detail/character-detail',
  world: '/pages/world-detail/world-detail',
  story: '/pages/story-detail/story-detail',
}

/** A post, or with `answer` that answer to it. */
const openPost = ({ kind, id }: HomeRow, answer?: HomeRow['answer_id']) =>
  void openCommunityKind({ kind, post: id, answer: kind === 'discussion' ? answer : null }, forEverybody)

function openRow(row: HomeRow) {
  const { kind, id, feature_kind, title } = row
  if (row.isLegacy) return void navigateTo(pages[kind ?? ''] ?? '', { id }).catch(() => {})
  if (!feature_kind) return openPost(row, row.answer_id)
  if (feature_kind === 'call') openCommunityKind({ kind: 'calls', call: id }, forEverybody)
  else openLink(row.target_url, { title, ...forEverybody })
}

function openAuthor(row: HomeRow) {
  const { isLegacy, kind, author_id } = row
  const creator = Number(row.creator_profile_id)
  if (isLegacy && kind === 'article' && creator > 0)
    return void navigateTo('/pages/creator-profile/creator-profile', { id: creator })
  if (Number(author_id) > 0) openUserProfile({ author_id }, isLegacy ? {} : { tab: 'community' })
  else openRow(row)
}

/** From the home tab to the pages of the app. */
export const homeWays = (section: Ref<Section>): FeedLinks => ({
  row: (row) => () => openRow(row),
  post: (row) => () => openPost(row),
  author: (row) => () => openAuthor(row),
  section: (key) => () => (section.value = key),
  community: (kind) => () => openCommunityKind({ kind }, forEverybody),
  compose: () => openCommunityKind({ kind: 'discussion', compose: 1 }),
  search: (inCircle) => () => navigateTo('/pages/search/search', { type: inCircle ? 'circle' : 'all' }),
  freeCredits: openSupportArticle,
  messages: () => navigateTo(hasLoginToken() ? '/pages/message-center/message-center' : '/pages/login/login'),
})
