import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'
import { withLineFeeds } from '@/components/prose-field/line-feeds'

/** What the editor shows of a stored text. The stored one changes only when the author saves. */
export const readStoredText = (text: string | null | undefined) =>
  withLineFeeds(text ?? '')
    .replaceAll('*', ' ')
    .replace(/\n{3,}/g, '\n\n')

export const useChapterText = () => useEditorText<IntelParts>()
export type ChapterText = ReturnType<typeof useChapterText>
