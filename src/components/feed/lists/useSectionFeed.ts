import { effectScope, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { Section } from '../frame/sections'
import type { FeedApi } from './feed-api'
import type { FeedHistories } from './histories'
import { useCircle } from './useCircle'
import { useRecommended } from './useRecommended'

/**
 * Holds the feed of the selected section. Call `createFeed` once for the first feed. Whenever the section changes,
 * the new feed is created automatically.
 */
export function useSectionFeed(
  section: Readonly<Ref<Section>>,
  feedApi: FeedApi,
  currentHistories: () => FeedHistories,
) {
  /** The banners are stored outside of the feed, so that they stay visible while a new feed is created. */
  const banners = shallowRef<Banner[]>([])
  const recommended = shallowRef<ReturnType<typeof useRecommended>>()
  const circle = shallowRef<ReturnType<typeof useCircle>>()
  let scope = effectScope()

  function createFeed() {
    scope.stop()
    scope = effectScope()
    const histories = currentHistories()
    scope.run(() => {
      recommended.value =
        section.value === 'recommend' ? useRecommended(feedApi, histories, banners) : undefined
      circle.value = section.value === 'circle' ? useCircle(feedApi, histories) : undefined
    })
  }
  watch(section, createFeed)
  onScopeDispose(() => scope.stop())

  return { banners, recommended, circle, createFeed }
}
