import {
  computed,
  onActivated,
  onMounted,
  ref,
  toValue,
  useTemplateRef,
  watch,
  type MaybeRefOrGetter,
} from 'vue'
import { onPageScroll, usePage } from '@/platform/page-hooks'

/** The number of rows that are rendered above the visible ones, and again below them. */
const extraRows = 10
/** The number of rows that the user has to scroll before other rows are rendered. */
const step = 5

/**
 * Renders only the rows near the screen, for lists with thousands of rows of the same height. The element with the ref
 * `listRef` contains the rows; the returned style makes it as high as the whole list.
 */
export function useVirtualRows<T>(rows: MaybeRefOrGetter<T[]>, listRef: string, rowHeight: number) {
  const { root } = usePage()
  const list = useTemplateRef<HTMLElement>(listRef)
  const firstVisible = ref(0)
  const rowsOnScreen = ref(12)

  function update() {
    if (!root.value || !list.value?.offsetParent) return
    const pageRect = root.value.getBoundingClientRect()
    const rowsAbove = (pageRect.top - list.value.getBoundingClientRect().top) / rowHeight
    firstVisible.value = Math.floor(Math.max(0, Math.min(rowsAbove, toValue(rows).length)) / step) * step
    rowsOnScreen.value = Math.ceil(pageRect.height / rowHeight)
  }
  onMounted(update)
  onActivated(update)
  onPageScroll(update)
  watch(() => toValue(rows), update, { flush: 'post' })

  const firstRendered = computed(() => Math.max(0, firstVisible.value - extraRows))
  const renderedRows = computed(() =>
    toValue(rows).slice(firstRendered.value, firstVisible.value + step + rowsOnScreen.value + extraRows),
  )
  const style = computed(() => ({
    height: `${toValue(rows).length * rowHeight}px`,
    paddingTop: `${firstRendered.value * rowHeight}px`,
    '--row-height': `${rowHeight}px`,
  }))
  return { renderedRows, style }
}
