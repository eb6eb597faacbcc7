import { reactive, watch } from 'vue'
import { api } from '@/api'
import type { DiscoverFeedItem } from '@/api/records/discover-feed'
import { rowsOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { onAppEvent } from '@/platform/events'
import { toDiscoverItem, type CoCreatedKind } from './co-created'

export interface DiscoverFeedProps {
  /** `recommend` shows recommendations for the user, `co_create` shows works that other users have shared. */
  source?: 'recommend' | 'co_create'
  /** The type of the shared works. This option and the following ones are ignored unless `source` is `co_create`. */
  feedType?: CoCreatedKind
  sort?: string
  keyword?: string
  /** The chosen value of each filter. Filters with an empty value are ignored. */
  filters?: Record<string, string>
}

const limit = 20
const maxExcludedIds = 300

/** The list of the discover feed. It is loaded again when one of the props changes. */
export function useDiscoverFeed(props: Readonly<DiscoverFeedProps>) {
  /**
   * The id that the service has given to this list of recommendations. It is sent with the next pages, so that the
   * service does not repeat any cards.
   */
  let sessionId = ''

  async function loadRecommended(page: number) {
    const seenIds = page === 1 ? [] : feed.rows.slice(-maxExcludedIds).map(({ content_id }) => content_id)
    const reply = await api.getRecommendFeed({
      session_id: sessionId,
      exclude_ids: seenIds.join(),
      page,
      limit,
    })
    sessionId = reply.data?.session_id || sessionId
    return reply
  }

  function loadCoCreated(page: number) {
    const { feedType: type, sort = 'hot', keyword = '' } = props
    return api.getCoCreateFeed({ type, page, limit, sort, keyword, filters: chosenFilters() })
  }
  const chosenFilters = () =>
    JSON.stringify(Object.fromEntries(Object.entries(props.filters ?? {}).filter(([, value]) => value)))

  const isRecommended = () => props.source !== 'co_create'
  function itemsIn(data: unknown): DiscoverFeedItem[] {
    const rows = rowsOrEmpty(data)
    const items = isRecommended() ? rows : rows.map((row) => toDiscoverItem(row, props.feedType ?? 'comic'))
    return items.filter(({ content_id }) => content_id)
  }

  const feed = reactive(
    usePagedList<DiscoverFeedItem>(
      ({ page }) => (isRecommended() ? loadRecommended(page) : loadCoCreated(page)),
      {
        pageSize: limit,
        keyOf,
        readRows: itemsIn,
      },
    ),
  )
  void feed.reload()
  watch(
    () => [props.source, props.feedType, props.sort, props.keyword, chosenFilters()].join('\n'),
    () => void feed.clearAndReload(),
  )
  onAppEvent('creationDeleted', ({ kind, id }) => feed.removeRow({ content_type: kind, content_id: id }))
  return feed
}

export const keyOf = ({ content_type, content_id }: DiscoverFeedItem) => `${content_type}_${content_id}`
