import { reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { Candidate } from '@/api/records/world'
import { listOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'

export const sources = { mine: '我的角色', co_create: '共创角色' }
type Source = keyof typeof sources

/** Each is a field and its direction. */
export const sorts = {
  'updated_at desc': '排序',
  'created_at desc': '最近创建',
  'name asc': '名称升序',
  'name desc': '名称降序',
}
const allOf = (source: Source) => ({ source, gender: '', occupation: '', sort: 'updated_at desc' })

/** The characters who may come to live in a world, and those who do already. */
export function useCandidates(worldId: () => Id) {
  const filters = ref(allOf('mine'))
  const list = reactive(
    usePagedList<Candidate>(({ page }) => {
      const { source, gender, occupation, sort } = filters.value
      const [sort_field, sort_order] = sort.split(' ')
      return api.listAvailableMainCharacters({
        worldview_id: worldId(),
        source,
        keyword: keyword.value,
        filter_gender: gender,
        filter_occupation: occupation,
        sort_field,
        sort_order,
        page,
        page_size: 20,
      })
    }),
  )

  const settled = shallowRef<Candidate[]>([])
  /** Further pages need not name them again. */
  function noteSettled({ already_main }: Record<string, unknown>) {
    const named = listOrEmpty<Candidate>(already_main)
    if (named.length) settled.value = named
  }
  watch(() => list.data, noteSettled)

  const {
    text,
    keyword,
    searchNow: search,
  } = useDebouncedSearch(400, () => {
    settled.value = []
    void list.clearAndReload()
  })
  watch(filters, search, { deep: true })

  /** From the beginning, without a filter. */
  function show(source: Source) {
    text.value = ''
    filters.value = allOf(source)
  }

  return reactive({ filters, text, list, settled, search, show })
}
