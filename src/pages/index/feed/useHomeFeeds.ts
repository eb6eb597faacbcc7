import { ref, type Ref } from 'vue'
import type { Section } from '@/components/feed/frame/sections'
import { createFeedHistories } from '@/components/feed/lists/histories'
import { useSectionFeed } from '@/components/feed/lists/useSectionFeed'
import { afterNextPaint } from '@/platform/after-paint'
import { onShow } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { redirectMinorToArticles } from '@/shell/youth-mode/page-rules'
import { homeRequests } from './home-requests'

/** The feeds of the home page. They are built again when another user has signed in. */
export function useHomeFeeds(section: Readonly<Ref<Section>>) {
  /** The login token for which the feeds were built. Undefined until the page is shown for the first time. */
  const token = ref<string>()
  let feedHistories = createFeedHistories()
  const { createFeed, ...feeds } = useSectionFeed(section, homeRequests, () => feedHistories)

  function rebuildForUser() {
    const currentToken = getStorage<string>('token')
    if (currentToken === token.value) return
    token.value = currentToken
    feedHistories = createFeedHistories()
    createFeed()
  }
  // Creating the feeds sends several requests, which takes a slow phone longer than one frame. The header and the tab bar
  // appear first.
  onShow(() => redirectMinorToArticles() || afterNextPaint(rebuildForUser))

  return { ...feeds, token }
}

export type HomeFeeds = ReturnType<typeof useHomeFeeds>
