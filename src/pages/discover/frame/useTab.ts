import { ref, watch } from 'vue'
import { onLoad, onShow, usePage } from '@/platform/page-hooks'
import { takeStorageOnce } from '@/platform/storage'
import { minorMode } from '@/shell/youth-mode/youth-mode'
import { minorModeState } from '@/shell/youth-mode/state'
import { isTab, type TabKey } from '../tabs'

/**
 * The selected tab of the discover page. It can also come from the page's address, or from another page that has
 * stored the tab before it opens this one.
 */
export function useTab() {
  const tab = ref<TabKey>('recommend')
  const { embedded, query } = usePage()

  function applyRequestedTab(key: unknown) {
    if (isTab(key) && (!minorModeState.on || key === 'article')) tab.value = key
  }
  const takePendingTab = () =>
    embedded || query.mode === 'oc' ? undefined : takeStorageOnce('__pending_discover_tab')
  onLoad(() => {
    const pendingTab = takePendingTab()
    if (!embedded) applyRequestedTab(query.tab ?? pendingTab)
  })
  onShow(() => applyRequestedTab(takePendingTab()))
  watch(
    () => minorModeState.on,
    (on) => on && (tab.value = 'article'),
    { immediate: true },
  )

  return {
    tab,
    selectTappedTab(key: TabKey) {
      if (key !== tab.value && minorMode.checkDiscoverTab(key)) tab.value = key
    },
  }
}
