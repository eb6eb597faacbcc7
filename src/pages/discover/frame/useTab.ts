import { ref, watch } from 'vue'
import { onLoad, onShow, usePage } from '@/platform/page-hooks'
import { takeStorageOnce } from '@/platform/storage'
import { minorMode } from '@/shell/minor-mode'
import { minorModeState } from '@/shell/youth-mode/state'
import { isTab, type TabKey } from '../tabs'

/** The tab on the screen: chosen here, named by the address, or left for this page by another one. */
export function useTab() {
  const tab = ref<TabKey>('recommend')
  const { embedded, query } = usePage()

  function request(key: unknown) {
    if (isTab(key) && (!minorModeState.on || key === 'article')) tab.value = key
  }
  const takePending = () =>
    embedded || query.mode === 'oc' ? undefined : takeStorageOnce('__pending_discover_tab')
  onLoad(() => {
    const pending = takePending()
    if (!embedded) request(query.tab ?? pending)
  })
  onShow(() => request(takePending()))
  watch(
    () => minorModeState.on,
    (on) => on && (tab.value = 'article'),
    { immediate: true },
  )

  return {
    tab,
    select(key: TabKey) {
      if (key !== tab.value && minorMode.allowsDiscoverTab(key)) tab.value = key
    },
  }
}
