import { watchDebounced } from '@vueuse/core'
import { reactive, watch } from 'vue'
import { api } from '@/api'
import type { CharacterStyle } from '@/api/records/character-style'
import { hasSuccessCode, listOrEmpty, replyText } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import type { ERA_FILTERS, STYLE_SORTS, WardrobeSlot } from '../model/wardrobe'

export type ItemSource = 'shop' | 'warehouse'
const pageSize = 50
const typingPauseMs = 300

/**
 * Loads the clothes, hairstyles or other items for one slot of the wardrobe, such as 鞋子 (shoes), page by page. The
 * list is loaded again when the user searches or changes a filter.
 */
export function useWardrobeItems(slot: WardrobeSlot, source: ItemSource, seed: number) {
  const filters = reactive({
    era: 'all' as keyof typeof ERA_FILTERS,
    sort: 'default' as keyof typeof STYLE_SORTS,
    isFreeOnly: false,
    minPrice: '',
    maxPrice: '',
  })

  function shopQuery() {
    const { sort, isFreeOnly, minPrice: lowest, maxPrice: highest } = filters
    return {
      ...(isFreeOnly && { style_type: 'free' }),
      ...(sort.startsWith('price_') && { sort }),
      ...(sort === 'random' && { seed }),
      ...(lowest !== '' && { min_cost: lowest }),
      ...(highest !== '' && { max_cost: highest }),
    }
  }

  const list = reactive(
    usePagedList<CharacterStyle>(
      async ({ page }) => {
        const query = {
          part_code: slot.partCode,
          page,
          page_size: pageSize,
          ...(filters.era !== 'all' && { era: filters.era }),
          ...(searchedText.value && { keyword: searchedText.value }),
        }
        const reply = await (source === 'shop'
          ? api.getCharacterStyles({ ...query, ...shopQuery() })
          : api.getCharacterWarehouse(query))
        if (hasSuccessCode(reply)) return reply
        throw new Error(replyText(reply, `加载失败（code=${reply?.code ?? '未知'}）`))
      },
      {
        pageSize,
        keyOf: ({ id, style_id }) => id ?? style_id,
        readRows: (data) => listOrEmpty<CharacterStyle>(data?.styles),
        failedText: '网络异常，请重试',
      },
    ),
  )
  const {
    typedText: searchText,
    searchedText,
    searchNow,
  } = useDebouncedSearch(typingPauseMs, list.clearAndReload)
  watch(() => [filters.era, filters.sort, filters.isFreeOnly], list.clearAndReload)
  watchDebounced(() => [filters.minPrice, filters.maxPrice], list.clearAndReload, { debounce: typingPauseMs })
  void list.reload()

  return { filters, searchText, search: searchNow, list }
}
