import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { MemoryMoment } from '@/api/records/chat'
import { usePagedList } from '@/composables/usePagedList'
import { useTypedSearch } from '@/composables/useTypedSearch'

export const tabs = { adventure: '奇遇时刻', moment: '动态时刻', story: '故事时刻' }
export type Tab = keyof typeof tabs

export const sorts = { newest: '最新', oldest: '最早' }

export const filters: Record<Tab, Record<string, string> | undefined> = {
  adventure: { '': '全部', text: '文字', image: '图片' },
  moment: { '': '全部', gugu_play: '奇遇', comic_publish: '漫画', manual: '手动' },
  story: undefined,
}

/** What a character remembers, one kind at a time. */
export function useMemories(characterId: () => number) {
  const tab = ref<Tab>('adventure')
  const sort = ref('newest')
  const filter = ref('')
  const wanted = () => ({ sort: sort.value, keyword: keyword.value, filter_type: filter.value })

  function listOf(tab: Tab) {
    let asked = ''
    const list = reactive(
      usePagedList<MemoryMoment>(({ page }) => {
        asked = JSON.stringify(wanted())
        return api.listChatMoments({ character_id: characterId(), tab, page, limit: 20, ...wanted() })
      }),
    )
    const isShowing = () => list.rows.length > 0 && asked === JSON.stringify(wanted())
    return { list, isShowing }
  }
  const lists = { adventure: listOf('adventure'), moment: listOf('moment'), story: listOf('story') }
  const current = computed(() => lists[tab.value])

  /** What was found before is not asked for again. */
  const show = () => void (current.value.isShowing() || current.value.list.restart())
  const { text, keyword, run: search } = useTypedSearch(300, show)

  function showTab(next: Tab) {
    tab.value = next
    filterBy('')
  }
  function filterBy(next: string) {
    filter.value = next
    show()
  }
  function sortBy(next: string) {
    sort.value = next
    show()
  }

  return reactive({
    tab,
    sort,
    filter,
    text,
    list: computed(() => current.value.list),
    show,
    search,
    showTab,
    filterBy,
    sortBy,
  })
}
