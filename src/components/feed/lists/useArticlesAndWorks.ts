import { shallowRef } from 'vue'
import type { WritingSource, FeedEntry } from '@/api/records/writing-community'
import { rowsOrEmpty } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { isWork } from '@/view-modules/feed/mix'
import { articleAndWorkRows, type HomeRow } from '@/view-modules/feed/rows'
import {
  writingOcCursors,
  writingOcFeedParams,
  type SupplementContext,
} from '@/view-modules/feed/supplements'
import type { FeedApi } from './feed-api'
import type { ArticleCursor, FeedHistories } from './histories'
import type { LoadOptions } from './useFeed'
import { useFreshPages } from './useFreshPages'

type Sources = Record<string, WritingSource | undefined>
const maxPage = 1000
const itemsOf = (sources: Sources) =>
  Object.values(sources).flatMap((source) => rowsOrEmpty<FeedEntry>(source))

/** Loads articles page by page. Each page also contains some works of other users: characters, worlds and stories. */
export function useArticlesAndWorks(
  request: FeedApi['articlesAndWorks'],
  history: FeedHistories['articles'],
  nextContext: () => SupplementContext,
  onShown: (kind: LoadOptions['kind']) => void,
) {
  const works = shallowRef<HomeRow[]>([])
  /**
   * The data on which the request for the first page was based, such as the works that the user had already seen. The
   * following pages have to be requested with the same data.
   */
  let committedContext: SupplementContext
  let ocCursors: Record<string, string> = {}

  const {
    rows: articles,
    nextCursor,
    load,
  } = useFreshPages<ArticleCursor>({
    history,
    async fetch({ page, before } = { page: 1, before: '' }, fields, kind) {
      const workFields =
        kind === 'more'
          ? writingOcFeedParams(committedContext, ocCursors)
          : writingOcFeedParams(nextContext())
      const reply = await request(page, before, { ...workFields, ...fields })
      const sources = Object.values<WritingSource | undefined>(reply.data ?? {})
      if (!sources.some((source) => source?.ready)) throw new Error()
      return reply
    },
    rowsIn: (sources: Sources, existingRows) =>
      articleAndWorkRows(
        itemsOf(sources).filter(({ kind }) => kind === 'article'),
        existingRows,
      ),
    nextCursorIn(sources: Sources, { page, before } = { page: 1, before: '' }) {
      const hasMore = page < maxPage && Object.values(sources).some((source) => source?.has_more)
      // The list mixes articles with characters, worlds and stories. If only the articles have ended, the service
      // returns no new cursor for them. Send the old cursor again: without one, the service would start with the
      // first article.
      return hasMore ? { page: page + 1, before: sources.article?.next_cursor || before } : undefined
    },
    refreshStateIn: ({ article }: Sources) => ({
      refresh_applied: article?.refresh_applied,
      hasMore: Boolean(article?.has_more),
    }),
    idOf: ({ id }) => String(id),
    onShown(sources: Sources, kind) {
      onShown(kind)
      const existingWorks = kind === 'more' ? works.value : []
      works.value = [...existingWorks, ...articleAndWorkRows(itemsOf(sources).filter(isWork), existingWorks)]
      ocCursors = writingOcCursors(sources)
      if (kind !== 'more') committedContext = nextContext()
    },
  })
  onAppEvent('creationDeleted', ({ kind, id }) => {
    works.value = works.value.filter(({ key }) => key !== `${kind}:${id}`)
  })
  return { articles, works, nextCursor, load }
}
