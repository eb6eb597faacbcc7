import type { ActivityRecord } from '@/api/records/activity'
import type { Id } from '@/api/records/reply'
import { navigateTo } from '@/platform/pages'

const pages = {
  article: 'article-detail',
  worldview: 'world-detail',
  story: 'story-detail',
  character: 'character-detail',
  moment: 'moment-detail',
}
export type SourceKind = keyof typeof pages

/** What a record is about; an article where nobody knows better. */
export function sourceKind({ source_type, target_type, type }: ActivityRecord): SourceKind {
  const kind = source_type || target_type || type || ''
  return Object.hasOwn(pages, kind) ? (kind as SourceKind) : 'article'
}

/** Opens it, at a comment if one is named. */
export function openSourcePage(kind: SourceKind, id: Id, comment?: Id) {
  const page = pages[kind]
  void navigateTo(`/pages/${page}/${page}`, { id, comment })
}
