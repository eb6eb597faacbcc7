import { computed, shallowRef } from 'vue'
import { discoveryCalls } from '@/api/calls/discovery'
import { circlePinRows, circleRows, type HomeRow } from '@/view-modules/feed/rows'
import type { Histories } from '../feed/histories'
import { useFeed } from '../feed/useFeed'
import { usePosts } from '../feed/usePosts'
import { wholeList } from '../feed/whole-list'

/** What the community talks about, the newest first. */
export function useCircle({ circle }: Histories) {
  const pins = shallowRef<HomeRow[]>([])
  const posts = usePosts({
    history: circle,
    fetch: discoveryCalls.writingCircleFeed,
    idOf: ({ id, answer_id }) => `${id}:${answer_id || 0}`,
  })

  return useFeed({
    rows: computed(() => circleRows(pins.value, posts.rows.value)),
    hasMore: computed(() => Boolean(posts.next.value)),
    sourcesOf(kind, seed) {
      const list = { ask: posts.ask, failure: '创作圈暂时无法加载' }
      if (kind === 'more') return [list]
      const ofRefresh = kind === 'refresh' ? seed : undefined
      return [list, wholeList(() => discoveryCalls.writingCirclePins(ofRefresh), circlePinRows, pins)]
    },
  })
}
