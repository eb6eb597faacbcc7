import { useElementSize, useEventListener } from '@vueuse/core'
import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { isSameId } from '@/api/replies'
import { isSamePost, type Manuscript } from '../manuscript'

/**
 * Keeps track of the card on the screen while the reader swipes. `goTo` scrolls to another card. If new cards are
 * added above the shown one, it stays on the screen.
 */
export function useSwiping(
  scroller: Readonly<Ref<HTMLElement | null>>,
  rows: Readonly<Ref<Manuscript[]>>,
  isSwipingBlocked: () => boolean,
) {
  const { height } = useElementSize(scroller)
  const shownId = ref('')
  const shownIndexIn = (rows: Manuscript[]) =>
    Math.max(
      rows.findIndex(({ id }) => isSameId(id, shownId.value)),
      0,
    )
  const index = computed(() => shownIndexIn(rows.value))
  /** The card on the screen. Undefined until `goTo` has shown the first one. */
  const shownRow = computed(() => (shownId.value ? rows.value[index.value] : undefined))

  /** True while `goTo` scrolls smoothly. The cards that it passes do not count as shown. */
  let isAutoScrolling = false
  const scrollTo = (top: number, behavior: ScrollBehavior = 'instant') =>
    scroller.value?.scrollTo({ top, behavior })

  function goTo(index: number, behavior?: ScrollBehavior) {
    const row = rows.value[index]
    if (!row) return
    shownId.value = String(row.id)
    isAutoScrolling = behavior === 'smooth'
    scrollTo(index * height.value, behavior)
  }

  function updateShownRow() {
    const { scrollTop, clientHeight } = scroller.value!
    // While the scrolling list (`scroller`) changes its height, `scrollTop` still belongs to the old height, so it is
    // ignored.
    if (isSwipingBlocked() || clientHeight !== Math.round(height.value)) return
    const row = rows.value[Math.round(scrollTop / clientHeight)]
    isAutoScrolling &&= !isSamePost(row, shownRow.value)
    if (row && !isAutoScrolling) shownId.value = String(row.id)
  }

  watch(height, () => scrollTo(index.value * height.value))
  /**
   * When cards are added above the shown one, scrolls down by their height. Chromium does this by itself, WebKit does
   * not.
   */
  watch(rows, async (_, oldRows) => {
    const oldIndex = shownIndexIn(oldRows)
    if (oldIndex === index.value) return
    const offset = isAutoScrolling ? 0 : (scroller.value?.scrollTop ?? 0) - oldIndex * height.value
    await nextTick()
    scrollTo(index.value * height.value + offset)
  })
  useEventListener(scroller, 'scroll', updateShownRow, { passive: true })
  useEventListener(scroller, ['pointerdown', 'wheel'], () => (isAutoScrolling = false), { passive: true })

  return { index, shownRow, goTo }
}
