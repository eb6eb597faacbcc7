import { ref, watch, type Ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { searchHistoryPrefix } from '@/shell/search-history'
import type { TabKey } from './tabs'

const maxEntries = 20
const keyOf = (tab: TabKey) => searchHistoryPrefix + tab

function storedEntries(tab: TabKey): string[] {
  const entries = getStorage(keyOf(tab))
  return Array.isArray(entries) ? entries.filter((entry) => typeof entry === 'string') : []
}

/** The last searches on a tab, the latest first. They are stored on the device. */
export function useSearchHistory(tab: Ref<TabKey>) {
  const entries = ref<string[]>([])
  watch(tab, () => (entries.value = storedEntries(tab.value)), { immediate: true })

  function setEntries(newEntries: string[]) {
    entries.value = newEntries.slice(0, maxEntries)
    try {
      setStorage(keyOf(tab.value), entries.value)
    } catch {
      // If the device is full, the change is visible on the page, but not stored.
    }
  }

  // Read the stored entries again: another open search page may have added some.
  const without = (text: string) => storedEntries(tab.value).filter((entry) => entry !== text)
  const remember = (text: string) => setEntries([text, ...without(text)])
  const remove = (text: string) => setEntries(without(text))

  function clear() {
    removeStorage(keyOf(tab.value))
    entries.value = []
  }

  return { entries, remember, remove, clear }
}
