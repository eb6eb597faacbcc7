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

/** The open tab of the novel page. Other pages can link to a tab, for example with `?tab=outline`. */
export function useTabs() {
  const { query, scrollTo } = usePage()
  const currentTab = ref<Tab>('chapters')

  /**
   * Whether the novel page opens the tab from its address (such as `?tab=outline`) when the user returns to the page.
   * After a login or a switch to another app, the tab that was open stays open instead.
   */
  let usesTabOfAddress = true
  onHide(() => (usesTabOfAddress = isAppVisible.value && topPage()?.entry.path !== 'pages/login/login'))
  onShow(() => {
    const { tab = '' } = query
    if (usesTabOfAddress && Object.hasOwn(tabNames, tab)) currentTab.value = tab as Tab
  })

  /** All tabs share one scroll position, so the new tab is scrolled to its top. */
  function openTab(tab: Tab) {
    currentTab.value = tab
    scrollTo(0)
  }

  return { currentTab, openTab }
}
