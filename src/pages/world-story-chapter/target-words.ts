import type { WorldChapter } from '@/api/records/world-story'

const DEFAULT_TARGET_WORDS = 2500

/** Returns how long the text of the chapter should be, as a number of letters. */
export const targetWordsOf = (
  chapter: Pick<WorldChapter, 'target_word_count' | 'max_words'> | null | undefined,
) => Math.max(Number(chapter?.target_word_count || chapter?.max_words) || DEFAULT_TARGET_WORDS, 0)
