import { computed, inject, nextTick, provide, ref, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page-hooks'
import type { WritingReply } from '../../records'
import { requireLogin } from '../../session'
import { isSame } from './manuscript'
import { useActions } from './reel/useActions'
import { useFeedback } from './reel/useFeedback'
import { askManuscript, useOpened } from './reel/useOpened'
import { useReelRows, type Direction } from './reel/useReelRows'
import { useSeenMarks } from './reel/useSeenMarks'
import { useSwiping } from './reel/useSwiping'

export type Drawer = 'original' | 'editor-note' | 'artwork' | 'replies' | 'gifts'

/** What the parts of the reel share. `area` is where the cards are swiped. */
function createReel(area: Readonly<Ref<HTMLElement | null>>) {
  const { query } = usePage()
  /** What has come of the last action. */
  const message = ref('')
  const tell = (text: string) => void (message.value = text)

  const { reel, rows, paging, hasMore, loadFirst, loadReelPage } = useReelRows(query)
  const isLocked = () => actions.working.value || Boolean(drawer.value)
  const { index, shown, goTo } = useSwiping(area, rows, isLocked)
  useSeenMarks(() => shown.value)

  const opened = useOpened()
  const feedback = useFeedback()
  const actions = useActions(opened, shown, feedback, tell)

  async function showDetail() {
    const isThere = await opened.loadReelDetail(shown.value)
    // A drawer says it in its own place.
    if (!isThere && !drawer.value && opened.failure.value) tell(opened.failure.value)
  }
  watch(
    () => shown.value?.id,
    () => {
      tell('')
      feedback.clear()
      void showDetail()
    },
  )

  const state = ref<'loading' | 'failed' | 'there'>('loading')
  async function load() {
    state.value = 'loading'
    tell('')
    try {
      const post = query.post ? askManuscript(query.post) : undefined
      const start = await loadFirst(post)
      opened.take(await post)
      state.value = 'there'
      await nextTick()
      goTo(start)
      if (query.reply && opened.item.value) openDrawer('replies')
    } catch (failure) {
      state.value = 'failed'
      tell((failure as ApiError).message)
    }
  }
  void load()
  onAppEvent(
    'loginSuccess',
    () => void (rows.value.length ? opened.loadReelDetail(shown.value, true) : load()),
  )

  const loadMore = (direction: Direction) =>
    loadReelPage(direction).catch((failure: ApiError) => tell(failure.message))
  /** Nobody who swipes has to wait at the end of a page. */
  watch([index, () => rows.value.length], ([index, count]) => {
    if (!count || paging.value) return
    if (index <= 1 && hasMore(-1)) void loadMore(-1)
    else if (index >= count - 2 && hasMore(1)) void loadMore(1)
  })

  const isMoving = ref(false)
  const canMove = (direction: Direction) => Boolean(rows.value[index.value + direction]) || hasMore(direction)
  async function move(direction: Direction) {
    if (isLocked() || isMoving.value || !canMove(direction)) return
    const from = shown.value
    const isLoaded = () => Boolean(rows.value[index.value + direction])
    isMoving.value = true
    // The first of two may have been on its way in the other direction.
    for (let pages = 0; pages < 2 && !isLoaded() && hasMore(direction); pages++) await loadMore(direction)
    await nextTick()
    isMoving.value = false
    if (!isLocked() && isSame(shown.value, from)) goTo(index.value + direction, 'smooth')
  }

  const drawer = ref<Drawer>()
  function openDrawer(name: Drawer) {
    if (!shown.value || (name === 'gifts' && !requireLogin(tell))) return
    tell('')
    drawer.value = name
    void showDetail()
  }
  /** Nobody leaves what is on its way. */
  const closeDrawer = () => {
    if (actions.sending.value) return
    drawer.value = undefined
    tell('')
  }

  /** The picture that is looked at, from 0. */
  const picture = ref(0)
  function openArtwork(place: number) {
    picture.value = place
    openDrawer('artwork')
  }

  /** A comment, or the manuscript itself. */
  const reported = shallowRef<WritingReply | 'manuscript'>()
  function report(what: WritingReply | 'manuscript') {
    if (!shown.value || !requireLogin(tell)) return
    tell('')
    reported.value = what
    void showDetail()
  }

  return {
    reel,
    message,
    state,
    load,
    cards: { rows, index, shown, canMove, move, waiting: computed(() => paging.value || isMoving.value) },
    ...opened,
    /** The manuscript of the shown card, once it is there. */
    item: computed(() => (isSame(opened.item.value, shown.value) ? opened.item.value : undefined)),
    ...actions,
    feedback,
    drawer,
    openDrawer,
    closeDrawer,
    picture,
    openArtwork,
    reported,
    report,
    tell,
  }
}

const key: InjectionKey<ReturnType<typeof createReel>> = Symbol('reel')

export function provideReel(area: Readonly<Ref<HTMLElement | null>>) {
  const reel = createReel(area)
  provide(key, reel)
  return reel
}

export const useReel = () => inject(key)!
