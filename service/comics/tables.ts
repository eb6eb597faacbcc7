import type { ComicConsentRow, ComicSplitRow } from './rows.ts'
import { seedComics } from './seed/comics.ts'

export const comicTables = (chapters: Parameters<typeof seedComics>[0]) => ({
  ...seedComics(chapters),
  /** By project. */
  comicSplits: {} as Record<string, ComicSplitRow>,
  /** After how many looks a chapter is cut into shots. */
  comicSplitPolls: 3,
  /** Why none can be at the moment. */
  comicSplitFailure: '',
  /** By token. */
  comicConsents: {} as Record<string, ComicConsentRow>,
  /** What each user may still have for nothing. */
  freeComicWork: { 1: { split: 1, shot: 3 }, 2: { split: 0, shot: 0 } } as Record<
    string,
    { split: number; shot: number }
  >,
})
