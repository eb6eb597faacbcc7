import type { Ref } from 'vue'
import type { Section } from '@/components/feed/frame/sections'
import type { FeedLinks } from '@/components/feed/feed-links'
import { navigateTo } from '@/platform/pages'
import { openSupportArticle } from '@/shell/documents'
import { openCommunityKind, openLink, openUserProfile } from '@/shell/link-router'
import { hasLoginToken } from '@/shell/login-gates'
import type { HomeRow } from '@/view-modules/feed/rows'

/** Option for links to the writing community: users who are not signed in can open them, too. */
const withoutLogin = { requireAuth: false }

/**
 * The pages for articles and works that were not posted in the writing community, by their kind. The paths are
 * written out because the build searches the code for them, so that the app can load these pages before the user
 * opens them.
 */
const pagePaths: Record<string, string> = {
  article: '/pages/article-detail/article-detail',
  character: '/pages/character-detail/character-detail',
  world: '/pages/world-detail/world-detail',
  story: '/pages/story-detail/story-detail',
}

/**
 * Opens a post of the writing community. If the post is a discussion, `answer` can be the id of an answer to show.
 */
const openPost = ({ kind, id }: HomeRow, answer?: HomeRow['answer_id']) =>
  void openCommunityKind({ kind, post: id, answer: kind === 'discussion' ? answer : null }, withoutLogin)

function openRow(row: HomeRow) {
  const { kind, id, feature_kind, title } = row
  if (row.isLegacy) return void navigateTo(pagePaths[kind ?? ''] ?? '', { id }).catch(() => {})
  if (!feature_kind) return openPost(row, row.answer_id)
  if (feature_kind === 'call') openCommunityKind({ kind: 'calls', call: id }, withoutLogin)
  else openLink(row.target_url, { title, ...withoutLogin })
}

function openAuthor(row: HomeRow) {
  const { isLegacy, kind, author_id } = row
  const creatorId = Number(row.creator_profile_id)
  if (isLegacy && kind === 'article' && creatorId > 0)
    return void navigateTo('/pages/creator-profile/creator-profile', { id: creatorId })
  if (Number(author_id) > 0) openUserProfile({ author_id }, isLegacy ? {} : { tab: 'community' })
  else openRow(row)
}

/** The links of the feed on the home page. They open pages of the app, or switch to another section. */
export const homeLinks = (section: Ref<Section>): FeedLinks => ({
  row: (row) => () => openRow(row),
  topic: (row) => () => openPost(row),
  author: (row) => () => openAuthor(row),
  section: (key) => () => (section.value = key),
  community: (kind) => () => openCommunityKind({ kind }, withoutLogin),
  composer: () => openCommunityKind({ kind: 'discussion', compose: 1 }),
  searchPage: (inCircle) => () => navigateTo('/pages/search/search', { type: inCircle ? 'circle' : 'all' }),
  freeCredits: openSupportArticle,
  messages: () => navigateTo(hasLoginToken() ? '/pages/message-center/message-center' : '/pages/login/login'),
})
