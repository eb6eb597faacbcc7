import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'

export type Category = ReturnType<typeof useCategory>

/**
 * A category filter for stories: its searchable options, and the name of the chosen one. Stories have a primary and a
 * secondary category.
 */
export function useCategory(worldId: number, type: 'primary' | 'secondary', label: string) {
  const chosenName = ref('')
  const options = usePagedList<{ id: Id; name: string }>(({ page }) =>
    api.getStoryCategories({ worldview_id: worldId, type, keyword: keyword.value, page, page_size: 20 }),
  )
  const { text, keyword, searchNow: search } = useDebouncedSearch(300, options.reload)

  function choose(name: string) {
    chosenName.value = name
    text.value = ''
  }

  return reactive({
    label,
    chosenName,
    choose,
    options,
    text,
    setText: (typed: string) => (text.value = typed),
    search,
  })
}
