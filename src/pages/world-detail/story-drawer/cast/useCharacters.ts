import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { StoryCharacter, CharacterSource } from '@/api/records/world-story'
import { parseList } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import { keyOf } from './members'

export const sortLabels = {
  default: '默认排序',
  name_asc: '名称升序',
  name_desc: '名称降序',
  newest: '最新',
  oldest: '最早',
}

const perPage = 20

/**
 * The characters that can appear in a story of this world. Each source has a list of its own: the world, the user's
 * private characters, and co-created ones.
 */
export function useCharacters(worldId: Id) {
  const source = ref<CharacterSource>('world_main')
  const sort = ref('default')
  const loadCastCandidates = (source: CharacterSource, page: number) =>
    api.getStoryCharacters({
      worldview_id: worldId,
      source,
      page,
      per_page: perPage,
      keyword: searchedText.value,
      sort: sort.value,
    })
  const listOf = (source: CharacterSource) =>
    reactive(
      usePagedList<StoryCharacter>(
        ({ page }) => loadCastCandidates(source, page),
        // If the service does not say whether there are more pages, the list expects another one only after a full
        // page. With `pageSize: 1`, every page counts as full, so the list loads pages until one brings no new
        // characters.
        { keyOf, pageSize: 1 },
      ),
    )
  const lists = { world_main: listOf('world_main'), user: listOf('user'), co_create: listOf('co_create') }
  const list = computed(() => lists[source.value])

  const {
    typedText,
    searchedText,
    searchNow: search,
  } = useDebouncedSearch(300, () => void list.value.clearAndReload())

  /** Whether all pages of the list have been loaded. Always false for search results. */
  const isListComplete = computed(() => {
    const { status, empty, lastPageData } = list.value
    return !searchedText.value && (status === 'nomore' || empty) && parseList(lastPageData.list) !== undefined
  })

  /**
   * Searches for the character by name, to find out whether it was deleted. A character that is missing in the list
   * may still exist, because rows move to other pages while the list is loading.
   */
  async function checkDeleted({ source, id, name = '' }: StoryCharacter) {
    const query = {
      worldview_id: worldId,
      source,
      page: 1,
      per_page: perPage,
      keyword: name,
      sort: 'default',
    }
    const rows = await api.getStoryCharacters(query).then((reply) => readListPage<StoryCharacter>(reply).rows)
    return rows.length < perPage && !rows.some((row) => keyOf(row) === keyOf({ source, id }))
  }

  function showSource(newSource: CharacterSource) {
    source.value = newSource
    search()
  }
  function sortBy(newSort: string) {
    sort.value = newSort
    search()
  }

  return reactive({
    source,
    sort,
    list,
    isListComplete,
    checkDeleted,
    typedText,
    searchedText,
    search,
    showSource,
    sortBy,
  })
}
