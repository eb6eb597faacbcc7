import { useResizeObserver } from '@vueuse/core'
import { nextTick, watch, type Ref, type WatchSource } from 'vue'

const nearEnd = 60

/**
 * Where somebody reads in a list that grows at both ends: at its end they see what joins it, anywhere else the rows
 * stay where they are. `oldest` changes when earlier ones come.
 */
export function useListPlace(
  scroller: Ref<HTMLElement | null>,
  content: Ref<HTMLElement | null>,
  oldest: WatchSource,
) {
  let follows = true
  let top = 0

  function noteScroll() {
    const { scrollTop, clientHeight, scrollHeight } = scroller.value!
    // Also growth moves the end away; only whoever scrolls back leaves it.
    follows = scrollTop + clientHeight >= scrollHeight - nearEnd || (follows && scrollTop >= top)
    top = scrollTop
  }

  const showEnd = () => scroller.value?.scrollTo(0, scroller.value.scrollHeight)
  function scrollChatToBottom() {
    follows = true
    showEnd()
  }
  useResizeObserver([scroller, content], () => follows && showEnd())

  watch(oldest, async () => {
    const list = scroller.value
    if (!list || follows) return
    const below = list.scrollHeight - list.scrollTop
    await nextTick()
    list.scrollTop = list.scrollHeight - below
  })

  return { noteScroll, scrollChatToBottom }
}
