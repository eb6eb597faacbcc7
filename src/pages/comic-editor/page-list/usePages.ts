import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ComicPage } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId, rowsOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { callComicAction, isGone, type ComicFailure } from '../calls/comic-action'
import { recentChanges } from '../calls/recent-changes'
import type { Shots } from '../shots/useShots'
import type { Layers } from '../texts/useLayers'

/** Whoever asks again meanwhile gets the same list; a request that takes longer is given up. */
const sharedFor = 15_000

const pagesIn = (reply: unknown) => rowsOrEmpty<ComicPage>(reply, 'pages')

interface Editor {
  projectId: Ref<Id | undefined>
  shots: Shots
  layers: Layers
  showMessage: (text: string) => void
  saveAll: () => Promise<unknown>
}

/** The pages of a comic and the one that is open. */
export function usePages({ projectId, shots, layers, showMessage, saveAll }: Editor) {
  const list = shallowRef<ComicPage[]>([])
  /** Until then nobody knows whether there are any. */
  const isLoaded = ref(false)
  const openId = ref<Id>()
  /** The same record as in the list. */
  const currentPage = computed(() => list.value.find(({ id }) => isSameId(id, openId.value)))
  const place = computed(() => list.value.indexOf(currentPage.value!))
  const opening = ref(false)
  const openingFailed = ref(false)
  /** After the last one, for a page that is still to be made. */
  const isBlankPageOpen = ref(false)

  const newestList = useNewestRequest()
  const newestPage = useNewestRequest()

  const taken = recentChanges<ComicPage>()
  const show = (id: Id, changes: Partial<ComicPage>) =>
    void (list.value = list.value.map((page) =>
      isSameId(page.id, id) ? { ...page, ...changes, id: page.id } : page,
    ))
  /** For what the service has taken. */
  function setPageFields(id: Id, changes: Partial<ComicPage>) {
    taken.note(id, changes)
    show(id, changes)
  }

  function closePage() {
    openId.value = undefined
    shots.showShots([])
    layers.clear()
  }

  /** Also brings the open one up to date, which stays in sight meanwhile. */
  async function selectPage(page: ComicPage) {
    void saveAll()
    if (!isSameId(page.id, openId.value) || openingFailed.value) closePage()
    openId.value = page.id
    shots.selectedSlot.value = undefined
    isBlankPageOpen.value = false
    openingFailed.value = false
    opening.value = true
    const bringUpToDate = taken.trackRequest()
    const showLayers = layers.trackRequest()
    try {
      const request = callComicAction('select_page', { project_id: projectId.value, page_id: page.id })
      const answer = await newestPage(request.then((reply) => ({ reply })))
      if (!answer) return
      const { reply } = answer
      if (reply?.page) show(page.id, bringUpToDate({ ...reply.page, id: page.id }))
      shots.showShots(reply?.shots)
      showLayers(reply?.layers, page.id)
    } catch (failure) {
      openingFailed.value = true
      showMessage((failure as Error).message)
    }
    opening.value = false
  }

  async function showPages(rows: ComicPage[]) {
    const before = list.value[place.value - 1]
    list.value = rows
    isLoaded.value = true
    if (currentPage.value) return
    const next = rows.find(({ id }) => isSameId(id, before?.id)) ?? rows[0]
    if (next) await selectPage(next)
    else closePage()
  }

  let listing: { since: number; done: Promise<void>; leaveTo(newer: Promise<void>): void } | undefined

  /**
   * For whoever has changed something: a list that was asked for earlier knows nothing of it, and counts no more. Who
   * waits for that one gets this one.
   */
  function reload({ polled = false } = {}) {
    let leaveTo!: (newer: Promise<void>) => void
    const overtaken = new Promise<void>((resolve) => (leaveTo = resolve))
    const bringUpToDate = taken.trackRequest()
    const request = callComicAction('list_pages', { project_id: projectId.value }, { polled })
      .then(pagesIn)
      .then((rows) => rows.map(bringUpToDate))
    const listed = newestList(request).then((rows) => (rows ? showPages(rows) : overtaken))
    const done = Promise.race([listed, overtaken])
    listing?.leaveTo(done)
    const own = (listing = { since: Date.now(), done, leaveTo })
    const free = () => void (listing === own && (listing = undefined))
    done.then(free, free)
    return done
  }

  /** Resolves when the list is there; rejects when it could not be had, and leaves the one before. */
  async function loadPages() {
    if (projectId.value === undefined) return
    const isShared = listing && Date.now() - listing.since < sharedFor
    await (isShared ? listing!.done : reload())
  }

  /** Again, after it could not be opened: one that was deleted elsewhere leaves its place to another. */
  async function reopenPage() {
    const id = openId.value
    await loadPages().catch(() => {})
    if (isSameId(id, currentPage.value?.id)) await selectPage(currentPage.value!)
  }

  /** For what was refused: if it is about something that was deleted elsewhere, that leaves the screen. */
  function rethrowAndReloadIfGone(failure: ComicFailure): never {
    if (isGone(failure)) void reopenPage()
    throw failure
  }

  return {
    list,
    /** The list is on the screen. */
    isListOpen: ref(window.innerWidth > 768),
    isLoaded,
    currentPage,
    opening,
    openingFailed,
    isBlankPageOpen,
    isFirst: computed(() => place.value <= 0),
    isLast: computed(() => place.value === list.value.length - 1),
    setPageFields,
    selectPage,
    loadPages,
    reload,
    reopenPage,
    rethrowAndReloadIfGone,
    goToPreviousPage() {
      const page = list.value[(isBlankPageOpen.value ? list.value.length : place.value) - 1]
      if (page) void selectPage(page)
    },
    goToNextPage() {
      const page = list.value[place.value + 1]
      if (page) return void selectPage(page)
      shots.selectedSlot.value = undefined
      isBlankPageOpen.value = true
    },
  }
}

export type Pages = ReturnType<typeof usePages>
