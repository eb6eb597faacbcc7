import { createApp } from 'vue'
import HomePage from '@/pages/index/index.vue'
import { afterNextPaint, whenIdle } from '@/platform/after-paint'
import { connectBrowserHistory } from '@/platform/history'
import { definePages, type PageLoader } from '@/platform/pages'
import { startPlatform } from '@/platform/start'
import { restoreStorage } from '@/platform/storage'
import '@/platform/stray-taps'
import AppRoot from '@/shell/AppRoot.vue'
import { openStartAddress, normalizeStartAddress } from '@/shell/start-address'
import { pageTable } from '@/shell/page-table'
import { restrictFirstPage } from '@/shell/youth-mode/page-rules'
import '@/styles/tokens.css'
import '@/styles/global.css'

const homePage = 'pages/index/index'
const loaderOf = (path: string): PageLoader =>
  path === homePage
    ? async () => ({ default: HomePage })
    : async () => (await import('./page-files')).loadPageFile(path)
definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, loaderOf(path)])))

// Keep this code in a function. While the developer tools are open, the browser parses a function again when it sends
// a request. Outside of a function, the browser would parse this whole file again, which takes longer.
async function start() {
  await Promise.all([startPlatform(), restoreStorage()])
  await openStartAddress(normalizeStartAddress())
  restrictFirstPage()
  connectBrowserHistory((address) => void openStartAddress(address))
  createApp(AppRoot).mount('#app')
}
/**
 * Loads the icon font and the pages that the user may open next. Runs after the first page was painted, so that the
 * first page is not delayed. `global.css` reserves the space of the icons until the font has arrived.
 */
function loadTheRest() {
  whenIdle(async () => {
    void import('@/styles/icons.css')
    ;(await import('@/shell/load-ahead')).loadAhead()
  })
}
// A top-level `await` would never end: `start` loads files, such as the phone's plugins, that import this module and
// wait until it has run.
void start().then(() => afterNextPaint(loadTheRest))
