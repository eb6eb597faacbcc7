import type { Foreshadow } from '@/api/records/foreshadow'

const patience = 5

/** For how many chapters a foreshadow has not moved on; 0 while nobody has to worry. */
export function chaptersStale(
  { latest_progress_chapter, appeared_chapter }: Partial<Foreshadow>,
  nextChapter: number,
): number {
  const last = Number(latest_progress_chapter) || Number(appeared_chapter) || 0
  const since = nextChapter - last
  return last > 0 && since > patience ? since : 0
}
