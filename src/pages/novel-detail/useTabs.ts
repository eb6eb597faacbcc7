import { ref } from 'vue'
import { onHide, onShow, usePage } from '@/platform/page-hooks'
import { isAppVisible, topPage } from '@/platform/pages'

export const tabNames = {
  chapters: '章节',
  timeline: '线索',
  characters: '角色',
  outline: '大纲',
  settings: '设定',
}
export type Tab = keyof typeof tabNames

/** Which area of the workspace lies open. */
export function useTabs() {
  const { query, scrollTo } = usePage()
  const currentTab = ref<Tab>('chapters')

  /** Other pages lead back to the tab of the address; another app or a new login, to what lay open. */
  let opensTab = true
  onHide(() => (opensTab = isAppVisible.value && topPage()?.entry.path !== 'pages/login/login'))
  onShow(() => {
    const { tab = '' } = query
    if (opensTab && Object.hasOwn(tabNames, tab)) currentTab.value = tab as Tab
  })

  /** The areas share one scroller: a new one begins at its top. */
  function openTab(tab: Tab) {
    currentTab.value = tab
    scrollTo(0)
  }

  return { currentTab, openTab }
}
