import { useRafFn } from '@vueuse/core'
import { ref, type Ref } from 'vue'
import type { Section } from '@/components/feed/frame/sections'
import { createHistories } from '@/components/feed/lists/histories'
import { useSectionFeed } from '@/components/feed/lists/useSectionFeed'
import { onShow } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { redirectMinorToArticles } from '@/shell/youth-mode/page-rules'
import { homeCalls } from './home-calls'

/** The feed is built anew when another user is there. It asks for its rows while the page is still being drawn. */
export function useHomeFeeds(section: Readonly<Ref<Section>>) {
  /** Undefined until the page has shown for the first time. */
  const token = ref<string>()
  let histories = createHistories()
  const { build, ...feeds } = useSectionFeed(section, homeCalls, () => histories)

  function renew() {
    const now = getStorage<string>('token')
    if (now === token.value) return
    token.value = now
    histories = createHistories()
    build()
  }
  // With the next frame: an answer that comes at once does not hold up the first drawing.
  const { resume: renewSoon } = useRafFn(renew, { immediate: false, once: true })
  onShow(() => redirectMinorToArticles() || renewSoon())

  return { ...feeds, token }
}

export type HomeFeeds = ReturnType<typeof useHomeFeeds>
