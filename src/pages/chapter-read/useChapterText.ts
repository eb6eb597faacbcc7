import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'
import { findingsOf, hasIntelData } from './intel/findings'

export const useChapterText = () => useEditorText<IntelParts>((found) => hasIntelData(findingsOf(found)))
export type ChapterText = ReturnType<typeof useChapterText>
