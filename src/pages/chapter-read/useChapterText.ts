import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'
import { parseIntel, hasIntelData } from './intel/parse-intel'

export const useChapterText = () => useEditorText<IntelParts>((found) => hasIntelData(parseIntel(found)))
export type ChapterText = ReturnType<typeof useChapterText>
