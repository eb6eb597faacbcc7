import { useTimeoutFn } from '@vueuse/core'
import { ref, watch } from 'vue'

/** Calls `search` when the user has stopped typing for `pauseMs`. `searchNow` does not wait. */
export function useDebouncedSearch(pauseMs: number, search: () => void) {
  const typedText = ref('')
  /** The text of the last search. Use it to load further pages of the results. */
  const searchedText = ref('')

  function searchNow() {
    stop()
    searchedText.value = typedText.value.trim()
    search()
  }
  const { start, stop } = useTimeoutFn(searchNow, pauseMs, { immediate: false })
  // `sync` starts the timer at once, so that a `searchNow` right after the change can stop it. Otherwise the timer
  // would start after `searchNow`, and the search would run twice.
  watch(typedText, () => start(), { flush: 'sync' })

  return { typedText, searchedText, searchNow }
}
