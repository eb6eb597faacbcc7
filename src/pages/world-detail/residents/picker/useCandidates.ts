import { reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { ResidentCandidate } from '@/api/records/world'
import { listOrEmpty } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'

export const sources = { mine: '我的角色', co_create: '共创角色' }
type Source = keyof typeof sources

export const sortLabels = {
  'updated_at desc': '排序',
  'created_at desc': '最近创建',
  'name asc': '名称升序',
  'name desc': '名称降序',
}
const noFilters = (source: Source) => ({ source, gender: '', occupation: '', sort: 'updated_at desc' })

/**
 * The characters that the creator of a world can add to it, with search and filters. `residents` are the characters
 * who already belong to this world.
 */
export function useCandidates(worldId: () => Id) {
  const filters = ref(noFilters('mine'))
  function loadAvailableCharacters({ page }: PageRequest) {
    const { source, gender, occupation, sort } = filters.value
    const [sort_field, sort_order] = sort.split(' ')
    return api.listAvailableMainCharacters({
      worldview_id: worldId(),
      source,
      keyword: searchedText.value,
      filter_gender: gender,
      filter_occupation: occupation,
      sort_field,
      sort_order,
      page,
      page_size: 20,
    })
  }
  const list = reactive(usePagedList<ResidentCandidate>(loadAvailableCharacters))

  const residents = shallowRef<ResidentCandidate[]>([])
  /**
   * Updates the characters who already belong to the world. The service may send them with the first page only, so a
   * page without them changes nothing.
   */
  function updateAlreadyMain({ already_main }: Record<string, unknown>) {
    const loadedCharacters = listOrEmpty<ResidentCandidate>(already_main)
    if (loadedCharacters.length) residents.value = loadedCharacters
  }
  watch(() => list.lastPageData, updateAlreadyMain)

  const {
    typedText,
    searchedText,
    searchNow: search,
  } = useDebouncedSearch(400, () => {
    residents.value = []
    void list.clearAndReload()
  })
  watch(filters, search, { deep: true })

  /** Shows either the user's own characters or co-created ones (共创), and resets the search and the filters. */
  function showSource(source: Source) {
    typedText.value = ''
    filters.value = noFilters(source)
  }

  return reactive({ filters, searchText: typedText, list, residents, search, showSource })
}
