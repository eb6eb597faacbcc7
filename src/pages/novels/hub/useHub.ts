import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, withSuccessFlag } from '@/api/outcomes'
import type { CreationTabKey } from '@/api/records/creation-center'
import { isSuccess } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { normalizeCreationTabs, visibleCreationTabs } from './creation-tabs'
import { hubItemKey, hubLists, type HubItem } from './hub-lists'
import { succeedsOrToasts } from './succeeds-or-toasts'

const pageSize = 20
const requestTabs = withSuccessFlag(api.getCreationTabs)

function useHubList(tab: CreationTabKey) {
  const load = ({ page }: { page: number }) => hubLists[tab].load({ page, page_size: pageSize })
  return reactive(usePagedList<HubItem>(load, { pageSize, keyOf: hubItemKey }))
}
export type HubItemList = ReturnType<typeof useHubList>

/** The tabs of the creation hub in the user's own order, and the list of items behind each tab. */
export function useHub(firstTab: CreationTabKey = 'character') {
  const lists: Record<CreationTabKey, HubItemList> = {
    character: useHubList('character'),
    world: useHubList('world'),
    story: useHubList('story'),
    history: useHubList('history'),
    chat: useHubList('chat'),
  }
  const tabs = ref(normalizeCreationTabs([]))
  const visibleTabs = computed(() => visibleCreationTabs(tabs.value))
  const currentTab = ref(firstTab)
  const list = computed(() => lists[currentTab.value])
  let hasLoadedTabs = false
  let hasTriedTabs = false

  function selectTab(tab: CreationTabKey) {
    if (tab === currentTab.value) return
    currentTab.value = tab
    if (!list.value.loading) void list.value.reload()
  }

  function applyTabs(arranged: unknown) {
    tabs.value = normalizeCreationTabs(arranged)
    const visibleKeys = visibleTabs.value.map(({ tab_key }) => tab_key)
    if (visibleKeys.length && !visibleKeys.includes(currentTab.value)) selectTab(visibleKeys[0])
  }

  /**
   * Loads the user's own tabs. Until then the default tabs are shown. The default tabs must never be saved, since
   * they would overwrite the user's own.
   */
  async function loadTabs() {
    const reply = await requestTabs()
    if (isSuccess(reply) && !hasLoadedTabs) {
      hasLoadedTabs = true
      applyTabs(reply.data?.tabs)
    }
    return reply
  }
  const ensureTabsLoaded = async () => hasLoadedTabs || succeedsOrToasts(loadTabs())

  async function loadHub() {
    await outcomeOf(loadTabs())
    hasTriedTabs = true
    if (!list.value.loading && !list.value.rows.length) void list.value.reload()
  }

  /** Reloads the current list, because its items may have been changed on other pages. */
  function refresh() {
    if (!hasTriedTabs) return
    if (!hasLoadedTabs) void outcomeOf(loadTabs())
    void list.value.refresh()
  }

  return { tabs, visibleTabs, currentTab, list, selectTab, applyTabs, ensureTabsLoaded, loadHub, refresh }
}
