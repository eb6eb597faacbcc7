import { useRafFn } from '@vueuse/core'
import { effectScope, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import { onShow } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { leavesForArticles } from '@/shell/youth-mode/page-rules'
import { useCircle } from '../circle/useCircle'
import type { Section } from '../frame/sections'
import { useRecommended } from '../recommended/useRecommended'
import { createHistories } from './histories'

/**
 * The feed of the section on the screen, built anew when the section is chosen or another user is there. It asks for its
 * rows while the page is still being drawn.
 */
export function useHomeFeeds(section: Readonly<Ref<Section>>) {
  /** They stay while the list is built anew. */
  const banners = shallowRef<Banner[]>([])
  const recommended = shallowRef<ReturnType<typeof useRecommended>>()
  const circle = shallowRef<ReturnType<typeof useCircle>>()
  /** Undefined until the page has shown for the first time. */
  const token = ref<string>()
  let histories = createHistories()
  let scope = effectScope()

  function build() {
    scope.stop()
    scope = effectScope()
    scope.run(() => {
      recommended.value = section.value === 'recommend' ? useRecommended(histories, banners) : undefined
      circle.value = section.value === 'circle' ? useCircle(histories) : undefined
    })
  }
  function renew() {
    const now = getStorage<string>('token')
    if (now === token.value) return
    token.value = now
    histories = createHistories()
    build()
  }
  // With the next frame: an answer that comes at once does not hold up the first drawing.
  const { resume: renewSoon } = useRafFn(renew, { immediate: false, once: true })
  onShow(() => leavesForArticles() || renewSoon())
  watch(section, build)
  onScopeDispose(() => scope.stop())

  return { banners, recommended, circle, token }
}

export type HomeFeeds = ReturnType<typeof useHomeFeeds>
