import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, withSuccessFlag } from '@/api/outcomes'
import type { CreationTabKey } from '@/api/records/creation-center'
import { isSuccess } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { normalizeCreationTabs, visibleCreationTabs } from './creation-tabs'
import { hubItemKey, hubLists, type HubItem } from './hub-lists'
import { succeeds } from './succeeds'

const pageSize = 20
const askForTabs = withSuccessFlag(api.getCreationTabs)

function useHubList(tab: CreationTabKey) {
  const load = ({ page }: { page: number }) => hubLists[tab].load({ page, page_size: pageSize })
  return reactive(usePagedList<HubItem>(load, { pageSize, keyOf: hubItemKey }))
}
export type HubItems = ReturnType<typeof useHubList>

/** The tabs as their user has arranged them, and the list behind each. */
export function useHub(first: CreationTabKey = 'character') {
  const lists: Record<CreationTabKey, HubItems> = {
    character: useHubList('character'),
    world: useHubList('world'),
    story: useHubList('story'),
    history: useHubList('history'),
    chat: useHubList('chat'),
  }
  const tabs = ref(normalizeCreationTabs([]))
  const visibleTabs = computed(() => visibleCreationTabs(tabs.value))
  const current = ref(first)
  const list = computed(() => lists[current.value])
  let hasOwnTabs = false
  let isReady = false

  function choose(tab: CreationTabKey) {
    if (tab === current.value) return
    current.value = tab
    if (!list.value.loading) void list.value.reload()
  }

  function arrange(arranged: unknown) {
    tabs.value = normalizeCreationTabs(arranged)
    const shown = visibleTabs.value.map(({ tab_key }) => tab_key)
    if (shown.length && !shown.includes(current.value)) choose(shown[0])
  }

  /** Until they have come, the usual ones stand in for them, and must not be stored in their place. */
  async function loadTabs() {
    const reply = await askForTabs()
    if (isSuccess(reply) && !hasOwnTabs) {
      hasOwnTabs = true
      arrange(reply.data?.tabs)
    }
    return reply
  }
  const findTabs = async () => hasOwnTabs || succeeds(loadTabs())

  async function start() {
    await outcomeOf(loadTabs())
    isReady = true
    if (!list.value.loading && !list.value.rows.length) void list.value.reload()
  }

  /** What is done on other pages shows in these lists. */
  function refresh() {
    if (!isReady) return
    if (!hasOwnTabs) void outcomeOf(loadTabs())
    void list.value.refresh()
  }

  return { tabs, visibleTabs, current, list, choose, arrange, findTabs, start, refresh }
}
