import { computed, inject, provide, ref, watch, type InjectionKey, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ApiError } from '@/api/records/reply'
import { afterNextPaint } from '@/platform/after-paint'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page-hooks'
import { useDrawers } from './drawers/useDrawers'
import { isSame } from './manuscript'
import { useActions } from './reel/useActions'
import { useFeedback } from './reel/useFeedback'
import { askManuscript, useOpened } from './reel/useOpened'
import { useMoves } from './reel/useMoves'
import { useReelRows } from './reel/useReelRows'
import { useSeenMarks } from './reel/useSeenMarks'
import { useSwiping } from './reel/useSwiping'

/** What the parts of the reel share. `area` is where the cards are swiped. */
function createReel(area: Readonly<Ref<HTMLElement | null>>) {
  const { query } = usePage()
  /** What has come of the last action. */
  const message = ref('')
  const tell = (text: string) => void (message.value = text)

  const isLocked = () => Boolean(actions.sending.value || drawers.drawer.value)
  const list = useReelRows(query)
  const swiping = useSwiping(area, list.rows, isLocked)
  const { shown } = swiping
  useSeenMarks(() => shown.value)

  const opened = useOpened()
  const feedback = useFeedback()
  const actions = useActions(opened, shown, feedback, tell)
  const drawers = useDrawers({ tell, isHeld: () => Boolean(actions.sending.value), loadDetail })

  async function loadDetail() {
    const isThere = await opened.loadReelDetail(shown.value)
    // A drawer says it in its own place.
    if (!isThere && !drawers.drawer.value && opened.failure.value) tell(opened.failure.value)
  }
  watch(
    () => shown.value?.id,
    () => {
      tell('')
      feedback.clear()
      afterNextPaint(loadDetail)
    },
  )

  const state = ref<'loading' | 'failed' | 'gone' | 'there'>('loading')
  async function load() {
    state.value = 'loading'
    tell('')
    try {
      const post = query.post ? askManuscript(query.post) : undefined
      const start = await list.loadFirst(post)
      opened.take(await post)
      swiping.goTo(start)
      state.value = 'there'
      if (Number(query.reply) > 0) drawers.openDrawer('replies')
    } catch (failure) {
      state.value = isForbiddenOrGone(failure as ApiError) ? 'gone' : 'failed'
      tell((failure as ApiError).message!)
    }
  }
  void load()
  onAppEvent('loginSuccess', () => {
    if (shown.value) void opened.loadReelDetail(shown.value, true)
    else void load()
  })

  return {
    reel: list.reel,
    state,
    load,
    message,
    tell,
    cards: { ...swiping, rows: list.rows, ...useMoves(area, list, swiping, isLocked, tell) },
    ...opened,
    /** The manuscript of the shown card, once it is there. */
    item: computed(() => (isSame(opened.item.value, shown.value) ? opened.item.value : undefined)),
    ...actions,
    ...drawers,
    feedback,
  }
}

const key: InjectionKey<ReturnType<typeof createReel>> = Symbol('reel')

export function provideReel(area: Readonly<Ref<HTMLElement | null>>) {
  const reel = createReel(area)
  provide(key, reel)
  return reel
}

export const useReel = () => inject(key)!
