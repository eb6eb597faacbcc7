import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'

export const useChapterText = () => useEditorText<IntelParts>()
export type ChapterText = ReturnType<typeof useChapterText>
