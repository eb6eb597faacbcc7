import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { Portrait } from '@/api/records/oc-character'
import type { Id, PageSizeQuery } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'

export const albumTabs = { portrait: '立绘', collection: '收集册' }
export type AlbumTab = keyof typeof albumTabs

const pageSize = 20

/** Returns the path of the full-size image. Which field contains it depends on the reply. */
export const imagePathOf = (item: Portrait | undefined) =>
  item?.url || item?.image_url || item?.portrait_url || item?.portrait_thumb_url || ''

/**
 * The images of a character in two lists: its portraits, and the images from its adventures. One image is shown
 * large.
 */
export function useAlbum(character_id: Id) {
  function createList(request: (query: PageSizeQuery & { character_id: Id }) => Promise<unknown>) {
    const loadAlbumPage = ({ page }: PageRequest) => request({ character_id, page, page_size: pageSize })
    return reactive(usePagedList<Portrait>(loadAlbumPage, { pageSize }))
  }
  const lists = {
    portrait: createList(api.getCharacterPortraits),
    collection: createList(api.getGuguCollection),
  }
  const tab = ref<AlbumTab>('portrait')
  const list = computed(() => lists[tab.value])

  /** The id of the large image. An index could point to another image after the list was reloaded. */
  const currentId = ref<Id>()
  const isCurrent = ({ id }: Portrait) => isSameId(id, currentId.value)
  const index = computed(() => Math.max(0, list.value.rows.findIndex(isCurrent)))
  const currentImage = computed(() => list.value.rows[index.value])

  function openTab(next: AlbumTab) {
    tab.value = next
    currentId.value = undefined
    void list.value.clearAndReload()
  }
  const showImage = (imageIndex: number) => void (currentId.value = list.value.rows[imageIndex]?.id)

  /** Reloads the list. If it contains a new image, that one is shown. */
  async function refresh() {
    const refreshedList = list.value
    const existingIds = new Set(refreshedList.rows.map(({ id }) => String(id)))
    await refreshedList.refresh()
    const newImage = refreshedList.rows.find(({ id }) => !existingIds.has(String(id)))
    if (newImage) currentId.value = newImage.id
  }

  function markDisplayPortrait(id: Id) {
    for (const item of lists.portrait.rows) item.is_display = isSameId(item.id, id)
  }

  /**
   * Asks the service whether this portrait is the one that other pages show for the character. Resolves with
   * undefined if the request fails.
   */
  async function checkDisplayPortrait(id: Id) {
    const { portrait } = lists
    const rowsBefore = portrait.rows
    await portrait.refresh()
    if (portrait.rows === rowsBefore) return undefined
    return portrait.rows.some((item) => isSameId(item.id, id) && Boolean(Number(item.is_display)))
  }

  return reactive({
    tab,
    list,
    index,
    currentImage,
    openTab,
    showImage,
    refresh,
    markDisplayPortrait,
    checkDisplayPortrait,
  })
}
