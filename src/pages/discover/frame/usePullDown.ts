import { ref, type Ref } from 'vue'
import type { TabContent } from '../tabs'

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
/** Shorter, a refresh looks as if nothing had happened. */
const shortest = 80
const longest = 8000

/** Pulling the page down: content that cannot refresh itself gets another `round`, and is created anew by it. */
export function usePullDown(content: Readonly<Ref<TabContent | null>>) {
  const refreshing = ref(false)
  const round = ref(0)

  async function refresh() {
    const own = content.value?.refresh
    if (!own) round.value++
    await Promise.race([own ? own().catch(() => {}) : wait(shortest), wait(longest)])
    refreshing.value = false
  }
  return { refreshing, round, refresh }
}
