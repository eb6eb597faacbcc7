import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import type { Session } from '../session/useSession'
import { readCandidate, withCurrentPortrait } from './candidates'

export const tabs = { album: '立绘·相册', collection: '收集册', moments: '动态' }
export type Tab = keyof typeof tabs
export const sortOrders = { newest: '最新', oldest: '最早' }

const pageSize = 10

/** The images that can become the wallpaper, with a list for each tab. Only loaded images are searched and sorted. */
export function useWallpaperCandidates({ character, characterId }: Session) {
  const tab = ref<Tab>('album')
  const searchText = ref('')
  const sortOrder = ref('newest')

  function createList(
    request: (query: { character_id: number; page: number }) => Promise<unknown>,
    pageSizeField: string,
  ) {
    const loadWallpaperCandidates = ({ page }: PageRequest) =>
      request({ character_id: characterId.value, page, [pageSizeField]: pageSize })
    return reactive(usePagedList(loadWallpaperCandidates, { pageSize }))
  }
  const lists = {
    album: createList(api.getGuguPlayAlbum, 'limit'),
    collection: createList(api.getGuguCollection, 'limit'),
    moments: createList(api.listMomentsByCharacter, 'page_size'),
  }
  const currentList = computed(() => lists[tab.value])

  const rows = computed(() => {
    const loaded =
      tab.value === 'album'
        ? withCurrentPortrait(currentList.value.rows, character.value)
        : currentList.value.rows.map(readCandidate)
    const matching = loaded.filter(({ title }) => title.includes(searchText.value.trim()))
    return sortOrder.value === 'oldest' ? matching.reverse() : matching
  })
  const list = computed(() => {
    const { error, empty, loadMore } = currentList.value
    const status = empty ? 'nomore' : currentList.value.status
    // If nothing matches the search, the panel offers to load more images, which may match.
    const isEmpty = !rows.value.length && ['more', 'nomore'].includes(status)
    return { rows: rows.value, status, error, empty: isEmpty, loadMore }
  })

  function openTab(next = tab.value) {
    tab.value = next
    void currentList.value.reload()
  }

  return reactive({ tab, searchText, sortOrder, list, openTab })
}
