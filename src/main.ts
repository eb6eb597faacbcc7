import { createApp } from 'vue'
import HomePage from '@/pages/index/index.vue'
import { afterDrawing } from '@/platform/after-drawing'
import { followHistory } from '@/platform/history'
import { definePages, type PageLoader } from '@/platform/pages'
import { startPlatform } from '@/platform/start'
import { restoreStorage } from '@/platform/storage'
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

await Promise.all([startPlatform(), restoreStorage()])
await openStartAddress(startAddress())
restrictFirstPage()
followHistory((address) => void openStartAddress(address))
createApp(AppRoot).mount('#app')
// The first text waits neither for the icon font (global.css keeps its place) nor for the list of the other pages.
afterDrawing(() => {
  void import('@/styles/icons.css')
  void import('./page-files')
})
