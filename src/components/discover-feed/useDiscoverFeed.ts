import { reactive, watch } from 'vue'
import { api } from '@/api'
import type { DiscoverFeedItem } from '@/api/records/discover-feed'
import { rowsOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { coCreatedItem, type CoCreatedKind } from './co-created'

export interface DiscoverFeedProps {
  /** What is recommended to this reader, or what users have opened to others. */
  source?: 'recommend' | 'co_create'
  /** The rest is for the latter. */
  feedType?: CoCreatedKind
  sort?: string
  keyword?: string
  /** Chosen values by key; an empty one is no choice. */
  filters?: Record<string, string>
}

const limit = 20
const mostExcluded = 300

/** Each change of what is asked for begins the list anew. */
export function useDiscoverFeed(props: Readonly<DiscoverFeedProps>) {
  /** The service remembers by it what it has recommended. */
  let session = ''

  async function recommended(page: number) {
    const seen = page === 1 ? [] : feed.rows.slice(-mostExcluded).map(({ content_id }) => content_id)
    const reply = await api.getRecommendFeed({
      session_id: session,
      exclude_ids: seen.join(),
      page,
      limit,
    })
    session = reply.data?.session_id || session
    return reply
  }

  function coCreated(page: number) {
    const { feedType: type, sort = 'hot', keyword = '' } = props
    return api.getCoCreateFeed({ type, page, limit, sort, keyword, filters: chosen() })
  }
  const chosen = () =>
    JSON.stringify(Object.fromEntries(Object.entries(props.filters ?? {}).filter(([, value]) => value)))

  const isRecommended = () => props.source !== 'co_create'
  function itemsIn(data: unknown): DiscoverFeedItem[] {
    const rows = rowsOrEmpty(data)
    const items = isRecommended() ? rows : rows.map((row) => coCreatedItem(row, props.feedType ?? 'comic'))
    return items.filter(({ content_id }) => content_id)
  }

  const feed = reactive(
    usePagedList<DiscoverFeedItem>(({ page }) => (isRecommended() ? recommended(page) : coCreated(page)), {
      pageSize: limit,
      keyOf,
      rows: itemsIn,
    }),
  )
  void feed.reload()
  watch(
    () => [props.source, props.feedType, props.sort, props.keyword, chosen()].join('\n'),
    () => void feed.clearAndReload(),
  )
  return feed
}

export const keyOf = ({ content_type, content_id }: DiscoverFeedItem) => `${content_type}_${content_id}`
