import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/api'
import type { WorldStory } from '@/api/records/world'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import { useCategoryFilter } from './useCategoryFilter'

export const audiences: Record<'0' | '1' | '2', string> = { 0: '全部', 1: '男频', 2: '女频' }
export const sortNames = { newest: '最新', hottest: '最热', chapters: '话数' }

/** The stories of a world. The list is loaded again when the user changes a filter, the search or the sort order. */
export function useStories(worldId: number) {
  const audience = ref<keyof typeof audiences>('0')
  const sort = ref<keyof typeof sortNames>('newest')
  const primary = useCategoryFilter(worldId, 'primary', '一级类目')
  const secondary = useCategoryFilter(worldId, 'secondary', '二级类目')
  const filters = [primary, secondary]
  const activeFilters = computed(() => filters.filter((filter) => filter.chosenName))

  const loadWorldStories = async ({ page }: PageRequest) =>
    worldId
      ? api.getWorldStories({
          worldview_id: worldId,
          sort: sort.value,
          gender: Number(audience.value),
          primary_category: primary.chosenName,
          secondary_category: secondary.chosenName,
          keyword: searchedText.value,
          page,
          page_size: 20,
        })
      : []
  const list = usePagedList<WorldStory>(loadWorldStories)
  const { typedText, searchedText, searchNow: search } = useDebouncedSearch(500, list.clearAndReload)
  void list.reload()
  watch([audience, () => primary.chosenName, () => secondary.chosenName], search)

  function sortBy(order: keyof typeof sortNames) {
    sort.value = order
    search()
  }

  return reactive({ list, searchText: typedText, search, audience, sort, sortBy, filters, activeFilters })
}
