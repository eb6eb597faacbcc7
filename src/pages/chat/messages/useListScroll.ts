import { useResizeObserver } from '@vueuse/core'
import { nextTick, watch, type Ref, type WatchSource } from 'vue'
import { useScrollAlong } from '@/composables/useScrollAlong'

/** The user may have moved the list a little while waiting for a reply. The reply has to be visible all the same. */
const toleratedPx = 60

/**
 * Keeps the scroll position of the message list, which grows at both ends. At the end, the list scrolls along with new
 * messages. Anywhere else, the visible messages stay where they are when older ones load (`oldestId` changes).
 */
export function useListScroll(
  scroller: Ref<HTMLElement | null>,
  content: Ref<HTMLElement | null>,
  oldestId: WatchSource,
) {
  const { isAtEnd, updateIsAtEnd, keepAtEnd, scrollToEnd } = useScrollAlong(scroller, toleratedPx)
  useResizeObserver([scroller, content], keepAtEnd)

  watch(oldestId, async () => {
    const list = scroller.value
    if (!list || isAtEnd()) return
    const distanceToBottom = list.scrollHeight - list.scrollTop
    await nextTick()
    list.scrollTop = list.scrollHeight - distanceToBottom
  })

  return { updateIsAtEnd, scrollChatToBottom: scrollToEnd }
}
