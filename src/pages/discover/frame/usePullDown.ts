import { ref, type Ref } from 'vue'
import type { TabContent } from '../tabs'

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
/**
 * How long the refresh indicator stays visible if the content has no `refresh` function to wait for. If the indicator
 * vanished at once, the user could think that nothing has happened.
 */
const minRefreshMs = 80
const maxRefreshMs = 8000

/**
 * Refreshes the content when the user pulls the page down. Content without a `refresh` function is created again
 * instead: the page uses `contentVersion` in the `key` of the content.
 */
export function usePullDown(content: Readonly<Ref<TabContent | null>>) {
  const refreshing = ref(false)
  const contentVersion = ref(0)

  async function refresh() {
    const refreshContent = content.value?.refresh
    if (!refreshContent) contentVersion.value++
    await Promise.race([
      refreshContent ? refreshContent().catch(() => {}) : wait(minRefreshMs),
      wait(maxRefreshMs),
    ])
    refreshing.value = false
  }
  return { refreshing, contentVersion, refresh }
}
