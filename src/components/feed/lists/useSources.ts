import { shallowRef } from 'vue'
import type { WritingSource, WritingSourceItem } from '@/api/records/writing-community'
import { rowsOrEmpty } from '@/api/replies'
import { isOwnWork } from '@/view-modules/feed/mix'
import { sourceRows, type HomeRow } from '@/view-modules/feed/rows'
import {
  writingOcCursors,
  writingOcFeedParams,
  type SupplementContext,
} from '@/view-modules/feed/supplements'
import type { FeedCalls } from './feed-calls'
import type { ArticleCursor, Histories } from './histories'
import type { Load } from './useFeed'
import { useFreshPages } from './useFreshPages'

type Sources = Record<string, WritingSource | undefined>
const lastPage = 1000
const itemsOf = (sources: Sources) =>
  Object.values(sources).flatMap((source) => rowsOrEmpty<WritingSourceItem>(source))

/** Articles, page by page, and with each page works of other users. */
export function useSources(
  request: FeedCalls['sources'],
  history: Histories['articles'],
  contextOfLoad: () => SupplementContext,
  onShown: (kind: Load['kind']) => void,
) {
  const works = shallowRef<HomeRow[]>([])
  /** Of the last page that has come: the service goes on by its seed. */
  let context: SupplementContext
  let workCursors: Record<string, string> = {}

  const {
    rows: articles,
    next,
    ask,
  } = useFreshPages<ArticleCursor>({
    history,
    async fetch({ page, before } = { page: 1, before: '' }, fields, kind) {
      const works =
        kind === 'more' ? writingOcFeedParams(context, workCursors) : writingOcFeedParams(contextOfLoad())
      const reply = await request(page, before, { ...works, ...fields })
      const sources = Object.values<WritingSource | undefined>(reply.data ?? {})
      if (!sources.some((source) => source?.ready)) throw new Error()
      return reply
    },
    rowsIn: (sources: Sources, known) =>
      sourceRows(
        itemsOf(sources).filter(({ kind }) => kind === 'article'),
        known,
      ),
    nextOf(sources: Sources, { page, before } = { page: 1, before: '' }) {
      const goesOn = page < lastPage && Object.values(sources).some((source) => source?.has_more)
      // Works may go on after the last article. Without a place the service would begin with the first one again.
      return goesOn ? { page: page + 1, before: sources.article?.next_cursor || before } : undefined
    },
    stateOf: ({ article }: Sources) => ({
      refresh_applied: article?.refresh_applied,
      goesOn: Boolean(article?.has_more),
    }),
    idOf: ({ id }) => String(id),
    onShown(sources: Sources, kind) {
      onShown(kind)
      const known = kind === 'more' ? works.value : []
      works.value = [...known, ...sourceRows(itemsOf(sources).filter(isOwnWork), known)]
      workCursors = writingOcCursors(sources)
      if (kind !== 'more') context = contextOfLoad()
    },
  })
  return { articles, works, next, ask }
}
