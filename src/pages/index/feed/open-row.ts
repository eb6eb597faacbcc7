import { navigateTo } from '@/platform/pages'
import { openCommunityKind, openLink, openUserProfile } from '@/shell/link-router'
import type { HomeRow } from '@/view-modules/feed/rows'
import { storeWritingSupplements } from '@/view-modules/feed/supplements'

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
export const openPost = ({ kind, id }: Pick<HomeRow, 'kind' | 'id'>, answer?: HomeRow['answer_id']) =>
  void openCommunityKind({ kind, post: id, answer: kind === 'discussion' ? answer : null }, forEverybody)

export function openRow(row: HomeRow) {
  const { kind, id, feature_kind, title } = row
  if (row.isLegacy) return void navigateTo(pages[kind ?? ''] ?? '', { id }).catch(() => {})
  if (!feature_kind) return openPost(row, row.answer_id)
  if (feature_kind !== 'call') return void openLink(row.target_url, { title, ...forEverybody })
  storeWritingSupplements([row], row.platform)
  openCommunityKind({ kind: 'calls', call: id }, forEverybody)
}

export function openAuthor(row: HomeRow) {
  const { isLegacy, kind, author_id } = row
  const creator = Number(row.creator_profile_id)
  if (isLegacy && kind === 'article' && creator > 0)
    return void navigateTo('/pages/creator-profile/creator-profile', { id: creator })
  if (Number(author_id) > 0) openUserProfile({ author_id }, isLegacy ? {} : { tab: 'community' })
  else openRow(row)
}
