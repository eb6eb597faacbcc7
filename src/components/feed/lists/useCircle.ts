import { computed, shallowRef } from 'vue'
import { circlePinRows, circleRows, type HomeRow } from '@/view-modules/feed/rows'
import type { FeedApi } from './feed-api'
import type { FeedHistories } from './histories'
import { useFeed } from './useFeed'
import { usePosts } from './usePosts'
import { singleReplyList } from './single-reply-list'

/** The feed of the section 创作圈: pinned posts, then topics, answers and requests for help. */
export function useCircle(feedApi: FeedApi, { circle }: FeedHistories) {
  const pins = shallowRef<HomeRow[]>([])
  const posts = usePosts({
    history: circle,
    fetch: feedApi.circle,
    idOf: ({ id, answer_id }) => `${id}:${answer_id || 0}`,
  })

  return useFeed({
    rows: computed(() => circleRows(pins.value, posts.rows.value)),
    hasMore: computed(() => Boolean(posts.nextCursor.value)),
    listsToLoad(kind, seed) {
      const postList = { load: posts.load, failureText: '创作圈暂时无法加载' }
      if (kind === 'more') return [postList]
      const refreshSeed = kind === 'refresh' ? seed : undefined
      return [postList, singleReplyList(() => feedApi.circlePins(refreshSeed), circlePinRows, pins)]
    },
  })
}
