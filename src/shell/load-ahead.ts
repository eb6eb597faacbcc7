import { whenIdle } from '@/platform/after-paint'
import { prerenderPage, onStackChange, prefetchPage, topPage, type PageEntry } from '@/platform/pages'
import { pageTable } from './page-table'

/** By page, the others to which it leads. */
declare const __NAMED_PAGES__: Record<string, string[]>

/** Shows the writing community, to which links of every kind lead. */
const webView = 'pages/webview/webview'

/** The pages to which a page leads; from a tab also the tabs beside it. */
function waysFrom(page?: PageEntry) {
  if (!page) return []
  const named = pageTable.filter(({ path }) => __NAMED_PAGES__[page.path]?.includes(path))
  const tabs = page.tab === undefined ? [] : pageTable.filter(({ tab }) => tab !== undefined)
  return [...named.map(({ path }) => path), webView, ...tabs.map(({ path }) => path)]
}

let scrolledAt = 0
addEventListener('scroll', () => (scrolledAt = Date.now()), { capture: true, passive: true })

/** A page takes longer to load than a frame may last: a list would stand still under the finger. */
const whenCalm = (work: () => unknown): void =>
  whenIdle(() => (Date.now() - scrolledAt < 500 ? setTimeout(whenCalm, 500, work) : work()))

/** While the phone has nothing else to do, the pages to which the visible one leads are loaded, one after the other. */
export function loadAhead() {
  const asked = new Set<string>()
  let busy = false

  async function loadNext() {
    const top = topPage()?.entry
    const next = waysFrom(top).find((page) => !asked.has(page))
    busy = Boolean(next)
    if (!next) {
      if (top?.tab !== undefined) prerenderPage(`${webView}?community=/writing`)
      return
    }
    asked.add(next)
    // One that does not come is asked for again when it is opened.
    await prefetchPage(next).catch(() => {})
    whenCalm(loadNext)
  }
  function begin() {
    if (!busy) whenCalm(loadNext)
    busy = true
  }
  onStackChange(begin)
  begin()
}
