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
  say: (text: string) => void
  saveAll: () => Promise<unknown>
}

/** The pages of a comic and the one that is open. */
export function usePages({ projectId, shots, layers, say, saveAll }: Editor) {
  const pages = shallowRef<ComicPage[]>([])
  /** Until then nobody knows whether there are any. */
  const isListed = ref(false)
  const openId = ref<Id>()
  /** The same record as in the list. */
  const currentPage = computed(() => pages.value.find(({ id }) => isSameId(id, openId.value)))
  const place = computed(() => pages.value.indexOf(currentPage.value!))
  const opening = ref(false)
  const openingFailed = ref(false)
  /** After the last one, for a page that is still to be made. */
  const showBlankNextPage = ref(false)

  const newestList = useNewestRequest()
  const newestPage = useNewestRequest()

  const taken = recentChanges<ComicPage>()
  const show = (id: Id, changes: Partial<ComicPage>) =>
    void (pages.value = pages.value.map((page) =>
      isSameId(page.id, id) ? { ...page, ...changes, id: page.id } : page,
    ))
  /** For what the service has taken. */
  function changePage(id: Id, changes: Partial<ComicPage>) {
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
    showBlankNextPage.value = false
    openingFailed.value = false
    opening.value = true
    const bringUpToDate = taken.begin()
    const showLayers = layers.begin()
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
      say((failure as Error).message)
    }
    opening.value = false
  }

  async function showPages(rows: ComicPage[]) {
    const before = pages.value[place.value - 1]
    pages.value = rows
    isListed.value = true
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
  function listAnew({ polled = false } = {}) {
    let leaveTo!: (newer: Promise<void>) => void
    const overtaken = new Promise<void>((resolve) => (leaveTo = resolve))
    const bringUpToDate = taken.begin()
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
  async function refreshPages() {
    if (projectId.value === undefined) return
    const isShared = listing && Date.now() - listing.since < sharedFor
    await (isShared ? listing!.done : listAnew())
  }

  /** Again, after it could not be opened: one that was deleted elsewhere leaves its place to another. */
  async function reopenPage() {
    const id = openId.value
    await refreshPages().catch(() => {})
    if (isSameId(id, currentPage.value?.id)) await selectPage(currentPage.value!)
  }

  /** For what was refused: if it is about something that was deleted elsewhere, that leaves the screen. */
  function rejectGone(failure: ComicFailure): never {
    if (isGone(failure)) void reopenPage()
    throw failure
  }

  return {
    pages,
    /** The list is on the screen. */
    isListOpen: ref(window.innerWidth > 768),
    isListed,
    currentPage,
    opening,
    openingFailed,
    showBlankNextPage,
    isFirst: computed(() => place.value <= 0),
    isLast: computed(() => place.value === pages.value.length - 1),
    changePage,
    selectPage,
    refreshPages,
    listAnew,
    reopenPage,
    rejectGone,
    goToPreviousPage() {
      const page = pages.value[(showBlankNextPage.value ? pages.value.length : place.value) - 1]
      if (page) void selectPage(page)
    },
    goToNextPage() {
      const page = pages.value[place.value + 1]
      if (page) return void selectPage(page)
      shots.selectedSlot.value = undefined
      showBlankNextPage.value = true
    },
  }
}

export type Pages = ReturnType<typeof usePages>
