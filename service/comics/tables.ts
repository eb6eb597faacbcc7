import type { Table } from '../core/rows.ts'
import type { ComicConsentRow, ComicRenderRow, ComicSplitRow } from './rows.ts'
import { seedComics } from './seed/comics.ts'

export const comicTables = (chapters: Parameters<typeof seedComics>[0]) => ({
  ...seedComics(chapters),
  /**
   * The latest storyboard split of each comic: AI divides a chapter into the single pictures of the comic. The keys
   * are ids of comic projects.
   */
  comicSplits: {} as Record<string, ComicSplitRow>,
  /** How many status requests are answered with "still running" while AI divides a chapter into comic pictures. */
  comicSplitPolls: 3,
  /** If set, dividing a chapter into comic pictures fails with this message. */
  comicSplitFailure: '',
  comicRenders: {} as Table<ComicRenderRow>,
  /** How many status requests it takes until a comic picture is drawn. */
  comicRenderPolls: 5,
  /** The comic pictures that cannot be drawn. Keys are their ids, values are error messages. */
  comicRenderFailures: {} as Record<string, string>,
  /** The status in the reply to a request that changes a part of an image: `queued` or `pending`. */
  comicEditStatus: 'queued',
  /** How many status requests it takes until the pictures of a page are merged into one image. */
  comicMergePolls: 1,
  comicMergeFailure: '',
  /**
   * Prices that users have agreed to. The keys are billing tokens: the app sends such a token to start the work that
   * was paid for.
   */
  comicConsents: {} as Record<string, ComicConsentRow>,
  /**
   * What AI still does for each user for free. `split` is the number of chapters that it divides into comic pictures.
   * `shot` is the number of comic pictures that it draws.
   */
  freeComicWork: { 1: { split: 1, shot: 3 }, 2: { split: 0, shot: 0 } } as Record<
    string,
    { split: number; shot: number }
  >,
  /** Chapters whose comic a reader has paid for. Keys have the form `user:chapter`. */
  unlockedComics: {} as Record<string, boolean>,
})
