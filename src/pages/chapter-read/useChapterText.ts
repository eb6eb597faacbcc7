import type { IntelParts } from '@/api/records/chapter-intel'
import { useEditorText } from '@/components/editor/useEditorText'
import { parseIntel, hasIntel } from './intel/parse-intel'

export const useChapterText = () => useEditorText<IntelParts>((found) => hasIntel(parseIntel(found)))
export type ChapterText = ReturnType<typeof useChapterText>
