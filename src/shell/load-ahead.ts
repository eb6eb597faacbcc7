import { whenIdle } from '@/platform/after-drawing'
import { onStackChange, prefetchPage, topPage } from '@/platform/pages'
import { pageTable } from './page-table'

/** By page, the others that its own files name. */
declare const __NAMED_PAGES__: Record<string, string[]>

/** Of a tab page: the pages that it names, and the tabs beside it. */
function waysOf(path = '') {
  const isTab = (page: string) => pageTable.some((entry) => entry.path === page && entry.tab !== undefined)
  if (!isTab(path)) return []
  const all = pageTable.map((entry) => entry.path)
  return [...all.filter((page) => __NAMED_PAGES__[path]?.includes(page)), ...all.filter(isTab)]
}

/** While the phone has nothing else to do, the pages to which the visible tab leads are loaded, one after the other. */
export function loadAhead() {
  const asked = new Set<string>()
  let busy = false

  async function loadNext() {
    const next = waysOf(topPage()?.entry.path).find((page) => !asked.has(page))
    busy = Boolean(next)
    if (!next) return
    asked.add(next)
    // One that does not come is asked for again when it is opened.
    await prefetchPage(next).catch(() => {})
    whenIdle(loadNext)
  }
  function begin() {
    if (!busy) whenIdle(loadNext)
    busy = true
  }
  onStackChange(begin)
  begin()
}
