import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ComicPage } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId, rowsOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { callComicAction, isGone, type ComicFailure } from '../calls/comic-action'
import { recentChanges } from '../calls/recent-changes'
import type { Shots } from '../shots/useShots'
import type { Layers } from '../texts/useLayers'

/**
 * If a request for the pages is already running, `refreshPages` waits for its reply. But if that request was sent longer
 * ago than this, `refreshPages` sends a new one.
 */
const sharedForMs = 15_000

const parsePages = (reply: unknown) => rowsOrEmpty<ComicPage>(reply, 'pages')

interface Editor {
  projectId: Ref<Id | undefined>
  shots: Shots
  layers: Layers
  showEditorMessage: (text: string) => void
  saveAll: () => Promise<unknown>
}

/** The pages of the comic, and the page that is open in the editor. */
export function usePages({ projectId, shots, layers, showEditorMessage, saveAll }: Editor) {
  const list = shallowRef<ComicPage[]>([])
  /**
   * False until the list has loaded for the first time. Until then, an empty list does not mean that the comic has no
   * pages.
   */
  const isLoaded = ref(false)
  const openPageId = ref<Id>()
  const currentPage = computed(() => list.value.find(({ id }) => isSameId(id, openPageId.value)))
  const openIndex = computed(() => list.value.indexOf(currentPage.value!))
  const isPageLoading = ref(false)
  const hasPageLoadFailed = ref(false)
  /** Whether the blank page after the last one is open, on which the user can create a page. */
  const showBlankNextPage = ref(false)

  const ifNewestList = useNewestRequest()
  const ifNewestPage = useNewestRequest()

  const savedChanges = recentChanges<ComicPage>()
  const updateListedPage = (id: Id, changes: Partial<ComicPage>) =>
    void (list.value = list.value.map((page) =>
      isSameId(page.id, id) ? { ...page, ...changes, id: page.id } : page,
    ))
  /** Updates a page with values that the service has saved. Replies to older requests do not overwrite them. */
  function setPageFields(id: Id, changes: Partial<ComicPage>) {
    savedChanges.add(id, changes)
    updateListedPage(id, changes)
  }

  function closePage() {
    openPageId.value = undefined
    shots.setLoadedShots([])
    layers.clear()
  }

  /** Opens a page. If it is open already, it is loaded again and stays visible meanwhile. */
  async function selectPage(page: ComicPage) {
    void saveAll()
    if (!isSameId(page.id, openPageId.value) || hasPageLoadFailed.value) closePage()
    openPageId.value = page.id
    shots.selectedSlot.value = undefined
    showBlankNextPage.value = false
    hasPageLoadFailed.value = false
    isPageLoading.value = true
    const applyNewerChanges = savedChanges.trackRequest()
    const showLayers = layers.trackRequest()
    try {
      const request = callComicAction('select_page', { project_id: projectId.value, page_id: page.id })
      const newestReply = await ifNewestPage(request.then((reply) => ({ reply })))
      if (!newestReply) return
      const { reply } = newestReply
      if (reply?.page) updateListedPage(page.id, applyNewerChanges({ ...reply.page, id: page.id }))
      shots.setLoadedShots(reply?.shots)
      showLayers(reply?.layers, page.id)
    } catch (failure) {
      hasPageLoadFailed.value = true
      showEditorMessage((failure as Error).message)
    }
    isPageLoading.value = false
  }

  async function showPages(rows: ComicPage[]) {
    const previousPage = list.value[openIndex.value - 1]
    list.value = rows
    isLoaded.value = true
    if (currentPage.value) return
    const nextPage = rows.find(({ id }) => isSameId(id, previousPage?.id)) ?? rows[0]
    if (nextPage) await selectPage(nextPage)
    else closePage()
  }

  let runningReload:
    { startedAt: number; done: Promise<void>; resolveWith(newer: Promise<void>): void } | undefined

  /**
   * Loads the list. A request that is still running may have been sent before the latest change, so its reply is
   * ignored. Callers that wait for the old request get the result of the new one.
   */
  function reload({ polled = false } = {}) {
    let resolveWith!: (newer: Promise<void>) => void
    const newerReload = new Promise<void>((resolve) => (resolveWith = resolve))
    const applyNewerChanges = savedChanges.trackRequest()
    const request = callComicAction('list_pages', { project_id: projectId.value }, { polled })
      .then(parsePages)
      .then((rows) => rows.map(applyNewerChanges))
    const listed = ifNewestList(request).then((rows) => (rows ? showPages(rows) : newerReload))
    const done = Promise.race([listed, newerReload])
    runningReload?.resolveWith(done)
    const thisReload = (runningReload = { startedAt: Date.now(), done, resolveWith })
    function clearRunningReload() {
      if (runningReload === thisReload) runningReload = undefined
    }
    done.then(clearRunningReload, clearRunningReload)
    return done
  }

  /** Resolves when the list has loaded. If it cannot be loaded, this rejects, and the old list stays. */
  async function refreshPages() {
    if (projectId.value === undefined) return
    const isShared = runningReload && Date.now() - runningReload.startedAt < sharedForMs
    await (isShared ? runningReload!.done : reload())
  }

  /** Loads the list and the open page again. If the page was deleted on another device, another page opens. */
  async function reloadOpenPage() {
    const id = openPageId.value
    await refreshPages().catch(() => {})
    if (isSameId(id, currentPage.value?.id)) await selectPage(currentPage.value!)
  }

  /**
   * Loads the list and the open page again when the user returns to the editor. They may have changed the comic on
   * another device, and saving a part of the old page, such as a moved bubble, would undo that. Nothing waits for the
   * replies, so `isPageLoading` stays false, and the old page stays if they never arrive.
   */
  async function refreshAfterReturn() {
    if (isPageLoading.value || hasPageLoadFailed.value) return
    void refreshPages().catch(() => {})
    const page_id = openPageId.value
    if (page_id === undefined) return
    const showShots = shots.trackRequest()
    const showLayers = layers.trackRequest()
    const request = callComicAction('select_page', { project_id: projectId.value, page_id })
    const reply = await ifNewestPage(request).catch(() => undefined)
    if (!reply || !isSameId(page_id, openPageId.value)) return
    // The fields of the page itself come with the list, which may be newer than this reply.
    showShots(reply.shots)
    showLayers(reply.layers, page_id)
  }

  /**
   * Handles a refused request, and throws its error again. If the request was about a page, picture or text that was
   * deleted on another device, the pages are loaded again, so that the deleted item disappears from the screen.
   */
  function rethrowAndReloadIfGone(failure: ComicFailure): never {
    if (isGone(failure)) void reloadOpenPage()
    throw failure
  }

  return {
    list,
    /** Whether the sidebar with the list of pages is open. On wide screens it is open from the start. */
    sidebarVisible: ref(window.innerWidth > 768),
    isLoaded,
    currentPage,
    isPageLoading,
    hasPageLoadFailed,
    showBlankNextPage,
    isFirst: computed(() => openIndex.value <= 0),
    isLast: computed(() => openIndex.value === list.value.length - 1),
    setPageFields,
    selectPage,
    refreshPages,
    reload,
    reloadOpenPage,
    refreshAfterReturn,
    rethrowAndReloadIfGone,
    goToPreviousPage() {
      const page = list.value[(showBlankNextPage.value ? list.value.length : openIndex.value) - 1]
      if (page) void selectPage(page)
    },
    goToNextPage() {
      const page = list.value[openIndex.value + 1]
      if (page) return void selectPage(page)
      shots.selectedSlot.value = undefined
      showBlankNextPage.value = true
    },
  }
}

export type Pages = ReturnType<typeof usePages>
