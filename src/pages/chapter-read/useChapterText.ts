import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'
import { findingsOf, hasFindings } from './intel/findings'

export const useChapterText = () => useEditorText<IntelParts>((found) => hasFindings(findingsOf(found)))
export type ChapterText = ReturnType<typeof useChapterText>
