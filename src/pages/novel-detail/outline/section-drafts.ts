import { draftStore } from '@/composables/draft-store'
import type { SheetDraft } from '@/composables/useSheetDraft'
import { sectionCards } from './useOutline'

/** The half-typed sections of a novel's outline, by the key of the section. */
export const sectionDrafts = (novelId: string) => draftStore<SheetDraft<string>>(`outline:${novelId}`)

/**
 * Call this before a new outline replaces the old one. The user knows about it, so they are not asked whether it comes from
 * another device when they open a half-typed section.
 */
export function markSectionsReplaced(novelId: string) {
  const drafts = sectionDrafts(novelId)
  for (const { key } of sectionCards) {
    const draft = drafts.get(key)
    if (draft) drafts.set(key, { ...draft, mayBeReplacedHere: true })
  }
}
