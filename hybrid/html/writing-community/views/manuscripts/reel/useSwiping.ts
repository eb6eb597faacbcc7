import { useElementSize, useEventListener } from '@vueuse/core'
import { computed, nextTick, ref, watch, type Ref } from 'vue'
import { isSameId } from '@/api/replies'
import { isSame, type Manuscript } from '../manuscript'

/**
 * Which card is on the screen: the area shows one at a time and is scrolled from one to the next. It stays the same
 * when others come before it.
 */
export function useSwiping(
  area: Readonly<Ref<HTMLElement | null>>,
  rows: Readonly<Ref<Manuscript[]>>,
  isLocked: () => boolean,
) {
  const { height } = useElementSize(area)
  const shownId = ref('')
  const placeIn = (rows: Manuscript[]) =>
    Math.max(
      rows.findIndex(({ id }) => isSameId(id, shownId.value)),
      0,
    )
  const index = computed(() => placeIn(rows.value))
  /** Nothing before somebody has gone to a card. */
  const shown = computed(() => (shownId.value ? rows.value[index.value] : undefined))

  /** The area scrolls by itself, and passes other cards on its way. */
  let isHeading = false
  const scrollTo = (top: number, behavior: ScrollBehavior = 'instant') =>
    area.value?.scrollTo({ top, behavior })

  function goTo(index: number, behavior?: ScrollBehavior) {
    const row = rows.value[index]
    if (!row) return
    shownId.value = String(row.id)
    isHeading = behavior === 'smooth'
    scrollTo(index * height.value, behavior)
  }

  function follow() {
    const { scrollTop, clientHeight } = area.value!
    // While the area changes its size, nobody scrolls.
    if (isLocked() || clientHeight !== Math.round(height.value)) return
    const row = rows.value[Math.round(scrollTop / clientHeight)]
    isHeading &&= !isSame(row, shown.value)
    if (row && !isHeading) shownId.value = String(row.id)
  }

  watch(height, () => scrollTo(index.value * height.value))
  /** Chromium would snap to the same card by itself, WebKit stays at the same height. */
  watch(rows, async (_, before) => {
    const past = placeIn(before)
    if (past === index.value) return
    const beyond = isHeading ? 0 : (area.value?.scrollTop ?? 0) - past * height.value
    await nextTick()
    scrollTo(index.value * height.value + beyond)
  })
  useEventListener(area, 'scroll', follow, { passive: true })
  useEventListener(area, ['pointerdown', 'wheel'], () => (isHeading = false), { passive: true })

  return { index, shown, goTo }
}
