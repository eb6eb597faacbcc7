import { whenIdle } from '@/platform/after-paint'
import { prerenderPage, onStackChange, loadPageComponent, topPage, type PageEntry } from '@/platform/pages'
import { pageTable } from './page-table'

/** For each page, the pages that its code links to. `vite.config.ts` collects them when the app is built. */
declare const __NAMED_PAGES__: Record<string, string[]>

/**
 * The page that shows websites and the writing community. Every page may contain a link to them, so this page is
 * always loaded in advance.
 */
const webView = 'pages/webview/webview'

/** Returns the pages that the user can open from `page`. If `page` is a tab, these include all other tabs. */
function linkedPages(page?: PageEntry) {
  if (!page) return []
  const linked = pageTable.filter(({ path }) => __NAMED_PAGES__[page.path]?.includes(path))
  const tabs = page.tabIndex === undefined ? [] : pageTable.filter(({ tabIndex }) => tabIndex !== undefined)
  return [...linked.map(({ path }) => path), webView, ...tabs.map(({ path }) => path)]
}

let scrolledAt = 0
addEventListener('scroll', () => (scrolledAt = Date.now()), { capture: true, passive: true })

/**
 * Runs `work`, which loads a page, when the phone is idle and nothing has been scrolled for half a second. Loading a
 * page takes longer than one frame, so a list that is being scrolled would stutter.
 */
const whenNotScrolling = (work: () => unknown): void =>
  whenIdle(() => (Date.now() - scrolledAt < 500 ? setTimeout(whenNotScrolling, 500, work) : work()))

/**
 * Loads the pages that the user can open from the current one, so that they open without a delay. Loads one at a
 * time, while the phone is idle.
 */
export function loadAhead() {
  const requestedPages = new Set<string>()
  let isLoading = false

  async function loadNext() {
    const top = topPage()?.entry
    const next = linkedPages(top).find((page) => !requestedPages.has(page))
    isLoading = Boolean(next)
    if (!next) {
      if (top?.tabIndex !== undefined) prerenderPage(`${webView}?community=/writing`)
      return
    }
    requestedPages.add(next)
    // A page that fails to load now is loaded again when the user opens it.
    await loadPageComponent(next).catch(() => {})
    whenNotScrolling(loadNext)
  }
  function begin() {
    if (!isLoading) whenNotScrolling(loadNext)
    isLoading = true
  }
  onStackChange(begin)
  begin()
}
