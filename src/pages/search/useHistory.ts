import { ref, watch, type Ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { searchHistoryPrefix } from '@/shell/search-history'
import type { TabKey } from './tabs'

const mostEntries = 20
const keyOf = (tab: TabKey) => searchHistoryPrefix + tab

function stored(tab: TabKey): string[] {
  const entries = getStorage(keyOf(tab))
  return Array.isArray(entries) ? entries.filter((entry) => typeof entry === 'string') : []
}

/** What was searched on a tab, the newest first. */
export function useHistory(tab: Ref<TabKey>) {
  const entries = ref<string[]>([])
  watch(tab, () => (entries.value = stored(tab.value)), { immediate: true })

  function keep(kept: string[]) {
    entries.value = kept.slice(0, mostEntries)
    try {
      setStorage(keyOf(tab.value), entries.value)
    } catch {
      // Without room on the device the history lasts as long as the page.
    }
  }

  // Another search page may have added to it.
  const without = (text: string) => stored(tab.value).filter((entry) => entry !== text)
  const remember = (text: string) => keep([text, ...without(text)])
  const forget = (text: string) => keep(without(text))

  function clear() {
    removeStorage(keyOf(tab.value))
    entries.value = []
  }

  return { entries, remember, forget, clear }
}
