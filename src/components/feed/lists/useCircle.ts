import { computed, shallowRef } from 'vue'
import { circlePinRows, circleRows, type HomeRow } from '@/view-modules/feed/rows'
import type { FeedCalls } from './feed-calls'
import type { Histories } from './histories'
import { useFeed } from './useFeed'
import { usePosts } from './usePosts'
import { wholeList } from './whole-list'

/** What the community talks about, the newest first. */
export function useCircle(calls: FeedCalls, { circle }: Histories) {
  const pins = shallowRef<HomeRow[]>([])
  const posts = usePosts({
    history: circle,
    fetch: calls.circle,
    idOf: ({ id, answer_id }) => `${id}:${answer_id || 0}`,
  })

  return useFeed({
    rows: computed(() => circleRows(pins.value, posts.rows.value)),
    hasMore: computed(() => Boolean(posts.next.value)),
    sourcesOf(kind, seed) {
      const list = { ask: posts.ask, failure: '创作圈暂时无法加载' }
      if (kind === 'more') return [list]
      const ofRefresh = kind === 'refresh' ? seed : undefined
      return [list, wholeList(() => calls.circlePins(ofRefresh), circlePinRows, pins)]
    },
  })
}
