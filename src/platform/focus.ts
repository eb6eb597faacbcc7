import { nextTick, onMounted, toValue, watch, type WatchSource } from 'vue'

const stops = 'a[href], button:enabled, input:enabled, textarea:enabled, select:enabled, [tabindex="0"]'
const isVisible = (element: HTMLElement) => element.getClientRects().length > 0

/** Tab goes round within the element that listens: a dialog, or what holds one. */
export function keepFocusInside(event: KeyboardEvent) {
  if (event.defaultPrevented) return
  const from = event.target as HTMLElement
  const inside = (event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(stops)
  const reachable = [...inside].filter(isVisible)
  const ends = [reachable.at(-1), reachable[0]]
  const [last, next] = event.shiftKey ? ends.reverse() : ends
  if (from !== last && !from.matches('[role=dialog]')) return
  event.preventDefault()
  next?.focus()
}

/** A dialog takes the focus when it opens, unless something in it has it already, and gives it back when it closes. */
export function useDialogFocus(
  isOpen: WatchSource,
  dialog: () => HTMLElement | null | undefined,
  first = dialog,
) {
  let opener: Element | null = null
  let opened: HTMLElement | null | undefined

  async function follow(open: unknown, wasOpen?: unknown) {
    if (!wasOpen) opener = document.activeElement
    // Whatever has been hidden takes no focus before it is drawn.
    await nextTick()
    const focused = document.activeElement
    if (open) {
      opened = dialog()
      if (!opened?.contains(focused)) first()?.focus({ preventScroll: true })
      return
    }
    const isTakenElsewhere = focused !== document.body && !opened?.contains(focused)
    if (!isTakenElsewhere && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
  }
  watch(isOpen, follow, { flush: 'post' })
  onMounted(() => toValue(isOpen) && follow(true))
}
