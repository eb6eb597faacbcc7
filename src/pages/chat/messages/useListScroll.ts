import { useResizeObserver } from '@vueuse/core'
import { nextTick, watch, type Ref, type WatchSource } from 'vue'

const nearEndPx = 60

/**
 * Keeps the scroll position of the message list, which grows at both ends. At the end, the list scrolls along with new
 * messages. Anywhere else, the visible messages stay where they are when older ones load (`oldestId` changes).
 */
export function useListScroll(
  scroller: Ref<HTMLElement | null>,
  content: Ref<HTMLElement | null>,
  oldestId: WatchSource,
) {
  let isAtEnd = true
  let lastScrollTop = 0

  function updateIsAtEnd() {
    const { scrollTop, clientHeight, scrollHeight } = scroller.value!
    // A new message makes the list longer, so its end is further away although the user has not scrolled. Therefore
    // `isAtEnd` only becomes false if the user has scrolled up.
    isAtEnd = scrollTop + clientHeight >= scrollHeight - nearEndPx || (isAtEnd && scrollTop >= lastScrollTop)
    lastScrollTop = scrollTop
  }

  const scrollToEnd = () => scroller.value?.scrollTo(0, scroller.value.scrollHeight)
  function scrollChatToBottom() {
    isAtEnd = true
    scrollToEnd()
  }
  useResizeObserver([scroller, content], () => isAtEnd && scrollToEnd())

  watch(oldestId, async () => {
    const list = scroller.value
    if (!list || isAtEnd) return
    const distanceToBottom = list.scrollHeight - list.scrollTop
    await nextTick()
    list.scrollTop = list.scrollHeight - distanceToBottom
  })

  return { updateIsAtEnd, scrollChatToBottom }
}
