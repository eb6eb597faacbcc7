import { computed, inject, provide, ref, watch, type InjectionKey, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ApiError } from '@/api/records/reply'
import { afterNextPaint } from '@/platform/after-paint'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page-hooks'
import { useDrawers } from './drawers/useDrawers'
import { isSamePost } from './manuscript'
import { useActions } from './reel/useActions'
import { useActionNotice } from './reel/useActionNotice'
import { loadManuscript, useManuscriptDetail } from './reel/useManuscriptDetail'
import { useMoves } from './reel/useMoves'
import { useReelRows } from './reel/useReelRows'
import { useSeenMarks } from './reel/useSeenMarks'
import { useSwiping } from './reel/useSwiping'

/**
 * The state of the reel, the page on which readers swipe from one manuscript to the next. Its components read the
 * state through `useReel`. `scroller` is the element in which the cards scroll.
 */
function createReel(scroller: Readonly<Ref<HTMLElement | null>>) {
  const { query } = usePage()
  /** The result of the last action, such as an error. Shown over the card, or in the open sheet. */
  const message = ref('')
  const showMessage = (text: string) => void (message.value = text)

  const isSwipingBlocked = () => Boolean(actions.currentAction.value || drawers.currentDrawer.value)
  const list = useReelRows(query)
  const swiping = useSwiping(scroller, list.rows, isSwipingBlocked)
  const { shownRow } = swiping
  useSeenMarks(() => shownRow.value)

  const detail = useManuscriptDetail()
  const actionNotice = useActionNotice()
  const actions = useActions(detail, shownRow, actionNotice, showMessage)
  const drawers = useDrawers({
    showMessage,
    isSending: () => Boolean(actions.currentAction.value),
    loadDetail,
  })

  async function loadDetail() {
    const isLoaded = await detail.loadReelDetail(shownRow.value)
    // An open sheet already shows why loading has failed. The message is only needed if no sheet is open.
    if (!isLoaded && !drawers.currentDrawer.value && detail.loadFailure.value)
      showMessage(detail.loadFailure.value)
  }
  watch(
    () => shownRow.value?.id,
    () => {
      showMessage('')
      actionNotice.clear()
      afterNextPaint(loadDetail)
    },
  )

  const state = ref<'loading' | 'failed' | 'gone' | 'loaded'>('loading')
  async function load() {
    state.value = 'loading'
    showMessage('')
    try {
      const post = query.post ? loadManuscript(query.post) : undefined
      const startIndex = await list.loadFirst(post)
      detail.setManuscript(await post)
      swiping.goTo(startIndex)
      state.value = 'loaded'
      if (Number(query.reply) > 0) drawers.openDrawer('replies')
    } catch (failure) {
      state.value = isForbiddenOrGone(failure as ApiError) ? 'gone' : 'failed'
      showMessage((failure as ApiError).message!)
    }
  }
  void load()
  onAppEvent('loginSuccess', () => {
    if (shownRow.value) void detail.loadReelDetail(shownRow.value, true)
    else void load()
  })

  return {
    reelKind: list.reelKind,
    state,
    load,
    message,
    showMessage,
    swiping: {
      ...swiping,
      rows: list.rows,
      ...useMoves(scroller, list, swiping, isSwipingBlocked, showMessage),
    },
    ...detail,
    /** The shown manuscript with its text, comments and votes; undefined until these have loaded. */
    manuscript: computed(() =>
      isSamePost(detail.manuscript.value, shownRow.value) ? detail.manuscript.value : undefined,
    ),
    ...actions,
    ...drawers,
    actionNotice,
  }
}

const key: InjectionKey<ReturnType<typeof createReel>> = Symbol('reel')

export function provideReel(scroller: Readonly<Ref<HTMLElement | null>>) {
  const reel = createReel(scroller)
  provide(key, reel)
  return reel
}

export const useReel = () => inject(key)!
