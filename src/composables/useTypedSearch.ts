import { useTimeoutFn } from '@vueuse/core'
import { ref, watch } from 'vue'

/**
 * A search that follows the typing: once it has paused for so many ms, or at once when asked. Until then the keyword,
 * which further pages of the list are asked for by, is the one that was searched for last.
 */
export function useTypedSearch(pause: number, search: () => void) {
  const text = ref('')
  const keyword = ref('')

  function run() {
    stop()
    keyword.value = text.value.trim()
    search()
  }
  const { start, stop } = useTimeoutFn(run, pause, { immediate: false })
  // Before anybody asks for the search that the new text is meant for.
  watch(text, () => start(), { flush: 'sync' })

  return { text, keyword, run }
}
