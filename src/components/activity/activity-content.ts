import type { ActivityRecord } from '@/api/records/activity'
import type { Id } from '@/api/records/reply'
import { navigateTo } from '@/platform/pages'

const pageNames = {
  article: 'article-detail',
  worldview: 'world-detail',
  story: 'story-detail',
  character: 'character-detail',
  moment: 'moment-detail',
}
export type ContentKind = keyof typeof pageNames

/**
 * Returns the kind of content, such as a world, to which a like, favourite or comment belongs. If the record names no
 * known kind, the content is an article.
 */
export function contentKindOf({ source_type, target_type, type }: ActivityRecord): ContentKind {
  const kind = source_type || target_type || type || ''
  return Object.hasOwn(pageNames, kind) ? (kind as ContentKind) : 'article'
}

/**
 * Opens the page of an article, world, story, character or moment (a post by a character). `commentId` is the id of a
 * comment that the page should show.
 */
export function openContentPage(kind: ContentKind, id: Id, commentId?: Id) {
  const page = pageNames[kind]
  void navigateTo(`/pages/${page}/${page}`, { id, comment: commentId })
}
