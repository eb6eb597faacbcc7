import { effectScope, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { Section } from '../frame/sections'
import type { FeedCalls } from './feed-calls'
import type { Histories } from './histories'
import { useCircle } from './useCircle'
import { useRecommended } from './useRecommended'

/** The feed of the section on the screen, built anew when another one is chosen. The first one is built by its caller. */
export function useSectionFeed(
  section: Readonly<Ref<Section>>,
  calls: FeedCalls,
  historiesOfReader: () => Histories,
) {
  /** They stay while the list is built anew. */
  const banners = shallowRef<Banner[]>([])
  const recommended = shallowRef<ReturnType<typeof useRecommended>>()
  const circle = shallowRef<ReturnType<typeof useCircle>>()
  let scope = effectScope()

  function build() {
    scope.stop()
    scope = effectScope()
    const histories = historiesOfReader()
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
