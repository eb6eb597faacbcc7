import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { Portrait } from '@/api/records/oc-character'
import type { Id, PageSizeQuery } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'

export const albumTabs = { portrait: '立绘', collection: '收集册' }
export type AlbumTab = keyof typeof albumTabs

const pageSize = 20

/** The first filled address counts. */
export const pictureOf = (item: Portrait | undefined) =>
  item?.url || item?.image_url || item?.portrait_url || item?.portrait_thumb_url || ''

/** All pictures of a character: its portraits, and what its adventures have brought. One of them is looked at. */
export function useAlbum(character_id: Id) {
  const listOf = (load: (query: PageSizeQuery & { character_id: Id }) => Promise<unknown>) =>
    reactive(
      usePagedList<Portrait>(({ page }: PageRequest) => load({ character_id, page, page_size: pageSize }), {
        pageSize,
      }),
    )
  const lists = {
    portrait: listOf(api.getCharacterPortraits),
    collection: listOf(api.getGuguCollection),
  }
  const tab = ref<AlbumTab>('portrait')
  const list = computed(() => lists[tab.value])

  /** Read again, it may lie at another place. */
  const seen = ref<Id>()
  const isSeen = ({ id }: Portrait) => isSameId(id, seen.value)
  const index = computed(() => Math.max(0, list.value.rows.findIndex(isSeen)))
  const current = computed(() => list.value.rows[index.value])

  function show(next: AlbumTab) {
    tab.value = next
    seen.value = undefined
    void list.value.clearAndReload()
  }
  const lookAt = (place: number) => void (seen.value = list.value.rows[place]?.id)

  /** Once more, in case that there is a new one: that is what its user wants to see. */
  async function refresh() {
    const asked = list.value
    const known = new Set(asked.rows.map(({ id }) => String(id)))
    await asked.refresh()
    const added = asked.rows.find(({ id }) => !known.has(String(id)))
    if (added) seen.value = added.id
  }

  function noteDisplay(id: Id) {
    for (const item of lists.portrait.rows) item.is_display = isSameId(item.id, id)
  }

  /** As the service knows it; undefined while it cannot be asked. */
  async function isDisplayed(id: Id) {
    const { portrait } = lists
    const before = portrait.rows
    await portrait.refresh()
    if (portrait.rows === before) return undefined
    return portrait.rows.some((item) => isSameId(item.id, id) && Boolean(Number(item.is_display)))
  }

  return reactive({ tab, list, index, current, show, lookAt, refresh, noteDisplay, isDisplayed })
}
