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

/** Rows drawn ahead on either side of the screen, and how many pass before the next ones are drawn. */
const ahead = 10
const step = 5

/**
 * Of a list of thousands only the rows near the screen are drawn. They are all of one height; the element with the
 * given ref holds them and, with the returned style, is as high as the whole list.
 */
export function useRowWindow<T>(rows: MaybeRefOrGetter<T[]>, listRef: string, rowHeight: number) {
  const { root } = usePage()
  const list = useTemplateRef<HTMLElement>(listRef)
  const topRow = ref(0)
  const onScreen = ref(12)

  function look() {
    if (!root.value || !list.value?.offsetParent) return
    const screen = root.value.getBoundingClientRect()
    const above = (screen.top - list.value.getBoundingClientRect().top) / rowHeight
    topRow.value = Math.floor(Math.max(0, Math.min(above, toValue(rows).length)) / step) * step
    onScreen.value = Math.ceil(screen.height / rowHeight)
  }
  onMounted(look)
  onActivated(look)
  onPageScroll(look)
  watch(() => toValue(rows), look, { flush: 'post' })

  const first = computed(() => Math.max(0, topRow.value - ahead))
  const shown = computed(() => toValue(rows).slice(first.value, topRow.value + step + onScreen.value + ahead))
  const style = computed(() => ({
    height: `${toValue(rows).length * rowHeight}px`,
    paddingTop: `${first.value * rowHeight}px`,
    '--row-height': `${rowHeight}px`,
  }))
  return { shown, style }
}
