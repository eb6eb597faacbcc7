import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { MemoryMoment } from '@/api/records/chat'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'

export const tabs = { adventure: '奇遇时刻', moment: '动态时刻', story: '故事时刻' }
export type Tab = keyof typeof tabs

export const sorts = { newest: '最新', oldest: '最早' }

export const filters: Record<Tab, Record<string, string> | undefined> = {
  adventure: { '': '全部', text: '文字', image: '图片' },
  moment: { '': '全部', gugu_play: '奇遇', comic_publish: '漫画', manual: '手动' },
  story: undefined,
}

/**
 * The memories of a character: its adventures, posts and stories. The user can choose one as the subject of the chat.
 * Each tab has a list of its own.
 */
export function useMemories(characterId: () => number) {
  const tab = ref<Tab>('adventure')
  const sort = ref('newest')
  const filter = ref('')
  const searchParams = () => ({ sort: sort.value, keyword: searchedText.value, filter_type: filter.value })

  function createList(tab: Tab) {
    let loadedParams = ''
    function loadMemoryMoments({ page }: PageRequest) {
      loadedParams = JSON.stringify(searchParams())
      return api.listChatMoments({ character_id: characterId(), tab, page, limit: 20, ...searchParams() })
    }
    const list = reactive(usePagedList<MemoryMoment>(loadMemoryMoments))
    const isUpToDate = () => list.rows.length > 0 && loadedParams === JSON.stringify(searchParams())
    return { list, isUpToDate }
  }
  const lists = {
    adventure: createList('adventure'),
    moment: createList('moment'),
    story: createList('story'),
  }
  const currentList = computed(() => lists[tab.value])

  const loadIfOutdated = () =>
    void (currentList.value.isUpToDate() || currentList.value.list.clearAndReload())
  const { typedText: searchText, searchedText, searchNow: search } = useDebouncedSearch(300, loadIfOutdated)

  function showTab(next: Tab) {
    tab.value = next
    filterBy('')
  }
  function filterBy(next: string) {
    filter.value = next
    loadIfOutdated()
  }
  function sortBy(next: string) {
    sort.value = next
    loadIfOutdated()
  }

  return reactive({
    tab,
    sort,
    filter,
    searchText,
    list: computed(() => currentList.value.list),
    loadIfOutdated,
    search,
    showTab,
    filterBy,
    sortBy,
  })
}
