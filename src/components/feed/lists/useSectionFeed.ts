import { effectScope, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { Section } from '../frame/sections'
import type { FeedCalls } from './feed-calls'
import type { Histories } from './histories'
import { useCircle } from './useCircle'
import { useRecommended } from './useRecommended'

/**
 * Builds the feed of the selected section, and builds it again when the section changes. The caller runs `build` for
 * the first time.
 */
export function useSectionFeed(
  section: Readonly<Ref<Section>>,
  calls: FeedCalls,
  currentHistories: () => Histories,
) {
  /** Stored outside of the feed, so that they stay visible while it is built again. */
  const banners = shallowRef<Banner[]>([])
  const recommended = shallowRef<ReturnType<typeof useRecommended>>()
  const circle = shallowRef<ReturnType<typeof useCircle>>()
  let scope = effectScope()

  function build() {
    scope.stop()
    scope = effectScope()
    const histories = currentHistories()
    scope.run(() => {
      recommended.value =
        section.value === 'recommend' ? useRecommended(calls, histories, banners) : undefined
      circle.value = section.value === 'circle' ? useCircle(calls, histories) : undefined
    })
  }
  watch(section, build)
  onScopeDispose(() => scope.stop())

  return { banners, recommended, circle, build }
}
