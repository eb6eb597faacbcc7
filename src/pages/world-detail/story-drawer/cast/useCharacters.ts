import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { StoryCharacter, StorySource } from '@/api/records/world-story'
import { parseList } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import { keyOf } from './members'

export const sorts = {
  default: '默认排序',
  name_asc: '名称升序',
  name_desc: '名称降序',
  newest: '最新',
  oldest: '最早',
}

const perPage = 20

/** Who may appear in a story of the world, from one source at a time. */
export function useCharacters(worldId: Id) {
  const source = ref<StorySource>('world_main')
  const sort = ref('default')
  const listOf = (source: StorySource) =>
    reactive(
      usePagedList<StoryCharacter>(
        ({ page }) =>
          api.getStoryCharacters({
            worldview_id: worldId,
            source,
            page,
            per_page: perPage,
            keyword: keyword.value,
            sort: sort.value,
          }),
        // Where the service does not say whether more follows, it does as long as somebody new comes.
        { keyOf, pageSize: 1 },
      ),
    )
  const lists = { world_main: listOf('world_main'), user: listOf('user'), co_create: listOf('co_create') }
  const list = computed(() => lists[source.value])

  const { text, keyword, searchNow: search } = useDebouncedSearch(300, () => void list.value.clearAndReload())

  /** Nobody of its source is missing in what has come. */
  const isWhole = computed(() => {
    const { status, empty, data } = list.value
    return !keyword.value && (status === 'nomore' || empty) && parseList(data.list) !== undefined
  })

  /** Asked by name: rows move from page to page while a list comes, and whoever is missing in it may still be there. */
  async function isGone({ source, id, name = '' }: StoryCharacter) {
    const found = {
      worldview_id: worldId,
      source,
      page: 1,
      per_page: perPage,
      keyword: name,
      sort: 'default',
    }
    const rows = await api.getStoryCharacters(found).then((reply) => readListPage<StoryCharacter>(reply).rows)
    return rows.length < perPage && !rows.some((row) => keyOf(row) === keyOf({ source, id }))
  }

  function showSource(next: StorySource) {
    source.value = next
    search()
  }
  function sortBy(next: string) {
    sort.value = next
    search()
  }

  return reactive({ source, sort, list, isWhole, isGone, text, keyword, search, showSource, sortBy })
}
