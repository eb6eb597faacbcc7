import type { Foreshadow } from '@/api/records/foreshadow'

const maxIdleChapters = 5

/**
 * A foreshadow (伏笔) is a hint in the story that a later chapter has to resolve. Returns the number of chapters since
 * the story last came back to it, or 0 if that is too recent for a warning.
 */
export function staleChapterCount(
  { latest_progress_chapter, appeared_chapter }: Partial<Foreshadow>,
  nextChapter: number,
): number {
  const lastChapter = Number(latest_progress_chapter) || Number(appeared_chapter) || 0
  const idleChapters = nextChapter - lastChapter
  return lastChapter > 0 && idleChapters > maxIdleChapters ? idleChapters : 0
}
