import { useEventListener } from '@vueuse/core'
import { computed, nextTick, ref, watch, type Ref } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { isSamePost } from '../manuscript'
import type { Direction, useReelRows } from './useReelRows'
import type { useSwiping } from './useSwiping'

/** Moves to the previous or next card, and loads further manuscripts in both directions. */
export function useMoves(
  scroller: Readonly<Ref<HTMLElement | null>>,
  { rows, isLoadingPage, hasMore, loadReelPage }: ReturnType<typeof useReelRows>,
  { index, shownRow, goTo }: ReturnType<typeof useSwiping>,
  isSwipingBlocked: () => boolean,
  showMessage: (text: string) => void,
) {
  const loadMore = (direction: Direction) =>
    loadReelPage(direction).catch((failure: ApiError) => showMessage(failure.message!))

  /**
   * Loads further manuscripts before the reader reaches the first or last card, so that swiping never has to wait.
   */
  function loadAhead() {
    const count = rows.value.length
    if (!count || isLoadingPage.value) return
    if (index.value <= 1 && hasMore(-1)) void loadMore(-1)
    else if (index.value >= count - 2 && hasMore(1)) void loadMore(1)
  }
  watch([index, () => rows.value.length], loadAhead)
  // If further manuscripts have failed to load, each touch tries again. Otherwise a reader at the last card could not
  // go on: swiping there does not change `index`, so nothing else would load them.
  useEventListener(scroller, 'touchend', loadAhead, { passive: true })

  const isMoving = ref(false)
  const hasCard = (direction: Direction) => Boolean(rows.value[index.value + direction])
  const canMove = (direction: Direction) => hasCard(direction) || hasMore(direction)

  async function moveReel(direction: Direction) {
    if (isSwipingBlocked() || isMoving.value || !canMove(direction)) return
    const startRow = shownRow.value
    isMoving.value = true
    // If manuscripts are being loaded already, `loadMore` only waits for these. They may belong to the other end of
    // the list. In that case, a second call loads the right ones.
    for (let tries = 0; tries < 2 && !hasCard(direction) && hasMore(direction); tries++)
      await loadMore(direction)
    await nextTick()
    isMoving.value = false
    if (!isSwipingBlocked() && isSamePost(shownRow.value, startRow)) goTo(index.value + direction, 'smooth')
  }

  return { canMove, moveReel, isWaiting: computed(() => isLoadingPage.value || isMoving.value) }
}
