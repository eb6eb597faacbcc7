import { nextTick, onBeforeUnmount, onMounted, toValue, watch, type WatchSource } from 'vue'
import { pressBack } from './back'

const focusable = 'a[href], button:enabled, input:enabled, textarea:enabled, select:enabled, [tabindex="0"]'
const isVisible = (element: HTMLElement) => element.getClientRects().length > 0

/**
 * Keeps the Tab key inside a dialog: after the last element the first one gets the focus, and with Shift the other
 * way round. Use it as a `keydown` listener of the dialog or of an element around it.
 */
export function keepFocusInside(event: KeyboardEvent) {
  if (event.defaultPrevented) return
  const from = event.target as HTMLElement
  const inside = (event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(focusable)
  const reachable = [...inside].filter(isVisible)
  const ends = [reachable.at(-1), reachable[0]]
  const [last, next] = event.shiftKey ? ends.reverse() : ends
  if (from !== last && !from.matches('[role=dialog]')) return
  event.preventDefault()
  next?.focus()
}

/** A `keydown` listener for dialogs that are no sheets. The Tab key stays inside, and Esc closes them, as Back does. */
export function handleDialogKey(event: KeyboardEvent) {
  if (event.key === 'Tab') keepFocusInside(event)
  if (event.key !== 'Escape') return
  event.stopPropagation()
  pressBack()
}

/**
 * Moves the focus into a dialog when it opens, unless an element in it has the focus already. When the dialog closes,
 * the focus returns to the element that had it before.
 */
export function useDialogFocus(
  isOpen: WatchSource,
  dialog: () => HTMLElement | null | undefined,
  initialFocus = dialog,
) {
  let opener: Element | null = null
  let openedDialog: HTMLElement | null | undefined

  async function moveFocus(open: unknown, wasOpen?: unknown) {
    if (!wasOpen) opener = document.activeElement
    // An element cannot get the focus before Vue has made it visible.
    await nextTick()
    const focused = document.activeElement
    if (open) {
      openedDialog = dialog()
      if (!openedDialog?.contains(focused)) initialFocus()?.focus({ preventScroll: true })
      return
    }
    const isTakenElsewhere = focused !== document.body && !openedDialog?.contains(focused)
    if (!isTakenElsewhere && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
  }
  watch(isOpen, moveFocus, { flush: 'post' })
  onMounted(() => toValue(isOpen) && moveFocus(true))
  onBeforeUnmount(() => toValue(isOpen) && moveFocus(false, true))
}
