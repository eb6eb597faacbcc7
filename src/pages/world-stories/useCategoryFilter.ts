import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'

export type CategoryFilter = ReturnType<typeof useCategoryFilter>

/**
 * A category filter for stories: its searchable options, and the name of the chosen one. Stories have a primary and a
 * secondary category.
 */
export function useCategoryFilter(worldId: number, type: 'primary' | 'secondary', label: string) {
  const chosenName = ref('')
  const optionList = usePagedList<{ id: Id; name: string }>(({ page }) =>
    api.getStoryCategories({ worldview_id: worldId, type, keyword: searchedText.value, page, page_size: 20 }),
  )
  const {
    typedText: searchText,
    searchedText,
    searchNow: search,
  } = useDebouncedSearch(300, optionList.reload)

  function choose(name: string) {
    chosenName.value = name
    searchText.value = ''
  }

  return reactive({
    label,
    chosenName,
    choose,
    optionList,
    searchText,
    setSearchText: (typed: string) => (searchText.value = typed),
    search,
  })
}
