import type { Ref } from 'vue'

/**
 * The user has scrolled back to the end if less than this is left. It is less than a line: when users lift the finger
 * after scrolling up a little, the text often moves down again by a pixel or two.
 */
const nearEndPx = 20

/**
 * Keeps the end of a growing text or chat in view. If the user scrolls up to read, the view stays where it is until
 * they have scrolled back to the end. As long as they have scrolled up by less than `toleratedPx`, the view still
 * follows the end.
 */
export function useScrollAlong(scroller: Ref<HTMLElement | null>, toleratedPx = 2) {
  let isAtEnd = true
  let lastScrollTop = 0

  /** Call this for each `scroll` event. */
  function updateIsAtEnd() {
    // The browser may send the event after the text was removed from the page, for example when AI has finished it.
    if (!scroller.value) return
    const { scrollTop, clientHeight, scrollHeight } = scroller.value
    const remainingPx = scrollHeight - clientHeight - scrollTop
    // By default, even the smallest movement upwards counts: the next words may arrive before the finger has moved any
    // further, and then the view must not jump back to the end. New content makes the end further away although the
    // user has not scrolled, so `isAtEnd` stays true in that case.
    isAtEnd = scrollTop < lastScrollTop ? remainingPx < toleratedPx : isAtEnd || remainingPx < nearEndPx
    lastScrollTop = scrollTop
  }

  function keepAtEnd() {
    const element = scroller.value
    if (!isAtEnd || !element) return
    element.scrollTop = element.scrollHeight
    // If the content has become shorter, the end is now further up. The `scroll` event for this arrives later, and must
    // not look as if the user had scrolled up.
    lastScrollTop = element.scrollTop
  }

  /** Scrolls to the end even if the user was reading further up. */
  function scrollToEnd() {
    isAtEnd = true
    keepAtEnd()
  }

  return { isAtEnd: () => isAtEnd, updateIsAtEnd, keepAtEnd, scrollToEnd }
}
