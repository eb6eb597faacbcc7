import type { Table } from '../core/rows.ts'
import type { ComicConsentRow, ComicRenderRow, ComicSplitRow } from './rows.ts'
import { seedComics } from './seed/comics.ts'

export const comicTables = (chapters: Parameters<typeof seedComics>[0]) => ({
  ...seedComics(chapters),
  /** By project. */
  comicSplits: {} as Record<string, ComicSplitRow>,
  /** After how many looks a chapter is cut into shots. */
  comicSplitPolls: 3,
  /** Why none can be at the moment. */
  comicSplitFailure: '',
  comicRenders: {} as Table<ComicRenderRow>,
  /** After how many looks a shot has its picture. */
  comicRenderPolls: 5,
  /** Why a shot gets none, by its id. */
  comicRenderFailures: {} as Record<string, string>,
  /** What is said of a picture that is to be changed in part: "queued" or "pending". */
  comicEditStatus: 'queued',
  /** The same for a page that becomes one picture. */
  comicMergePolls: 1,
  comicMergeFailure: '',
  /** By token. */
  comicConsents: {} as Record<string, ComicConsentRow>,
  /** What each user may still have for nothing. */
  freeComicWork: { 1: { split: 1, shot: 3 }, 2: { split: 0, shot: 0 } } as Record<
    string,
    { split: number; shot: number }
  >,
  /** Who reads for good what costs something, as `user:chapter`. */
  unlockedComics: {} as Record<string, boolean>,
})
