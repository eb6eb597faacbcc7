import { countWords } from '../core/words.ts'
import type { ChapterRow } from './rows.ts'

type RequiredField = 'novel_id' | 'chapter_num' | 'chapter_title' | 'content' | 'chapter_outline'

/**
 * Returns a new chapter without a volume. What AI finds in its text, such as characters and plot lines, is still
 * empty.
 */
export const newChapter = (
  values: Pick<ChapterRow, RequiredField> & Partial<ChapterRow>,
): Omit<ChapterRow, 'id'> => ({
  word_count: countWords(values.content),
  target_words: 2500,
  max_words: 2500,
  volume_id: 0,
  timeline_ids: '[]',
  final_characters_data: '',
  foreshadow_result: '',
  plot_line_result: '',
  ...values,
})
