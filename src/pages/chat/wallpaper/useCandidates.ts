import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { usePagedList } from '@/composables/usePagedList'
import type { Session } from '../session/useSession'
import { readCandidate, withCurrentPortrait } from './candidates'

export const tabs = { album: '立绘·相册', collection: '收集册', moments: '动态' }
export type Tab = keyof typeof tabs
export const orders = { newest: '最新', oldest: '最早' }

const pageSize = 10

/** What a chat can have for a wallpaper, one kind at a time. Search and order arrange what has been loaded. */
export function useCandidates({ character, characterId }: Session) {
  const tab = ref<Tab>('album')
  const text = ref('')
  const order = ref('newest')

  const listOf = (load: (query: { character_id: number; page: number }) => Promise<unknown>, size: string) =>
    reactive(
      usePagedList(({ page }) => load({ character_id: characterId.value, page, [size]: pageSize }), {
        pageSize,
      }),
    )
  const lists = {
    album: listOf(api.getGuguPlayAlbum, 'limit'),
    collection: listOf(api.getGuguCollection, 'limit'),
    moments: listOf(api.listMomentsByCharacter, 'page_size'),
  }
  const current = computed(() => lists[tab.value])

  const rows = computed(() => {
    const loaded =
      tab.value === 'album'
        ? withCurrentPortrait(current.value.rows, character.value)
        : current.value.rows.map(readCandidate)
    const found = loaded.filter(({ title }) => title.includes(text.value.trim()))
    return order.value === 'oldest' ? found.reverse() : found
  })
  const list = computed(() => {
    const { error, empty, loadMore } = current.value
    const status = empty ? 'nomore' : current.value.status
    // What is searched for may be among those that have not been loaded.
    const isEmpty = !rows.value.length && ['more', 'nomore'].includes(status)
    return { rows: rows.value, status, error, empty: isEmpty, loadMore }
  })

  function show(next = tab.value) {
    tab.value = next
    void current.value.reload()
  }

  return reactive({ tab, text, order, list, show })
}
