import { useElementSize, useEventListener } from '@vueuse/core'
import { computed, nextTick, ref, watch, type Ref } from 'vue'
import type { Manuscript } from '../manuscript'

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
      rows.findIndex(({ id }) => String(id) === shownId.value),
      0,
    )
  const index = computed(() => placeIn(rows.value))
  /** Nothing before somebody has gone to a card. */
  const shown = computed(() => (shownId.value ? rows.value[index.value] : undefined))

  /** Where the area scrolls by itself: it passes other cards on its way. */
  let heading: number | undefined
  const scrollTo = (top: number, behavior: ScrollBehavior = 'instant') =>
    area.value?.scrollTo({ top, behavior })

  function goTo(index: number, behavior?: ScrollBehavior) {
    const row = rows.value[index]
    if (!row) return
    shownId.value = String(row.id)
    heading = behavior === 'smooth' ? index : undefined
    scrollTo(index * height.value, behavior)
  }

  function follow() {
    const { scrollTop, clientHeight } = area.value!
    // While the area changes its size, nobody scrolls.
    if (isLocked() || clientHeight !== Math.round(height.value)) return
    const place = Math.round(scrollTop / clientHeight)
    if (heading === undefined) shownId.value = String(rows.value[place]?.id ?? shownId.value)
    else if (place === heading) heading = undefined
  }

  watch(height, () => scrollTo(index.value * height.value))
  watch(rows, async (_, before) => {
    const past = placeIn(before)
    if (past === index.value) return
    // A swipe goes on from where it is, a card on its way is there.
    const beyond = heading === undefined ? (area.value?.scrollTop ?? 0) - past * height.value : 0
    heading = undefined
    await nextTick()
    scrollTo(index.value * height.value + beyond)
  })
  useEventListener(area, 'scroll', follow, { passive: true })
  useEventListener(area, ['pointerdown', 'wheel'], () => (heading = undefined), { passive: true })

  return { index, shown, goTo }
}
