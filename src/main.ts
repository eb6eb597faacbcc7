import { createApp } from 'vue'
import HomePage from '@/pages/index/index.vue'
import { afterNextPaint, whenIdle } from '@/platform/after-paint'
import { followHistory } from '@/platform/history'
import { definePages, type PageLoader } from '@/platform/pages'
import { startPlatform } from '@/platform/start'
import { restoreStorage } from '@/platform/storage'
import '@/platform/stray-taps'
import AppRoot from '@/shell/AppRoot.vue'
import { openStartAddress, startAddress } from '@/shell/start-address'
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

// Apart from the rest: to tell where a request came from, developer tools read the function that sent it once more.
async function start() {
  await Promise.all([startPlatform(), restoreStorage()])
  await openStartAddress(startAddress())
  restrictFirstPage()
  followHistory((address) => void openStartAddress(address))
  createApp(AppRoot).mount('#app')
}
/** The first rows wait neither for the icon font (global.css keeps its place) nor for other pages. */
function loadTheRest() {
  whenIdle(async () => {
    void import('@/styles/icons.css')
    ;(await import('@/shell/load-ahead')).loadAhead()
  })
}
// Not awaited: files that the start waits for, such as the phone's plugins, import this one and wait for its end.
void start().then(() => afterNextPaint(loadTheRest))
