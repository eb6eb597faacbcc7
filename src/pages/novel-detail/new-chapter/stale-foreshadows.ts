import type { Foreshadow } from '@/api/records/foreshadow'

const maxIdleChapters = 5

/** Returns for how many chapters a foreshadow has made no progress, or 0 if that is not long enough for a warning. */
export function staleChapterCount(
  { latest_progress_chapter, appeared_chapter }: Partial<Foreshadow>,
  nextChapter: number,
): number {
  const last = Number(latest_progress_chapter) || Number(appeared_chapter) || 0
  const since = nextChapter - last
  return last > 0 && since > maxIdleChapters ? since : 0
}
