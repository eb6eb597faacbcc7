import { useEventListener } from '@vueuse/core'
import { computed, nextTick, ref, watch, type Ref } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { isSame } from '../manuscript'
import type { Direction, useReelRows } from './useReelRows'
import type { useSwiping } from './useSwiping'

/** From card to card, and on to further pages in both directions. */
export function useMoves(
  area: Readonly<Ref<HTMLElement | null>>,
  { rows, paging, hasMore, loadReelPage }: ReturnType<typeof useReelRows>,
  { index, shown, goTo }: ReturnType<typeof useSwiping>,
  isLocked: () => boolean,
  tell: (text: string) => void,
) {
  const loadMore = (direction: Direction) =>
    loadReelPage(direction).catch((failure: ApiError) => tell(failure.message!))

  /** Nobody who swipes has to wait at the end of a page. */
  function loadAhead() {
    const count = rows.value.length
    if (!count || paging.value) return
    if (index.value <= 1 && hasMore(-1)) void loadMore(-1)
    else if (index.value >= count - 2 && hasMore(1)) void loadMore(1)
  }
  watch([index, () => rows.value.length], loadAhead)
  // After a failure there is no card to swipe to: whoever tries asks again.
  useEventListener(area, 'touchend', loadAhead, { passive: true })

  const isMoving = ref(false)
  const isThere = (direction: Direction) => Boolean(rows.value[index.value + direction])
  const canMove = (direction: Direction) => isThere(direction) || hasMore(direction)

  async function move(direction: Direction) {
    if (isLocked() || isMoving.value || !canMove(direction)) return
    const from = shown.value
    isMoving.value = true
    // A page that was on its way may belong to the other end.
    for (let pages = 0; pages < 2 && !isThere(direction) && hasMore(direction); pages++)
      await loadMore(direction)
    await nextTick()
    isMoving.value = false
    if (!isLocked() && isSame(shown.value, from)) goTo(index.value + direction, 'smooth')
  }

  return { canMove, move, waiting: computed(() => paging.value || isMoving.value) }
}
