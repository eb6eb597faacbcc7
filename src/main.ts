import { createApp } from 'vue'
import UnbuiltPage from '@/components/unbuilt-page.vue'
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

const modules = import.meta.glob<{ default: object }>(['./pages/*/*.vue', '!./pages/index/index.vue'])
// The first page there is comes with the first file.
modules['./pages/index/index.vue'] = async () => ({ default: HomePage })
const unbuilt: PageLoader = async () => ({ default: UnbuiltPage })
definePages(
  pageTable,
  Object.fromEntries(
    pageTable.map(({ path }) => [path, (modules[`./${path}.vue`] as PageLoader) ?? unbuilt]),
  ),
)

await Promise.all([startPlatform(), restoreStorage()])
await openStartAddress(startAddress())
restrictFirstPage()
followHistory((address) => void openStartAddress(address))
createApp(AppRoot).mount('#app')
// The icon font comes after the text; global.css keeps its place.
afterDrawing(() => import('@/styles/icons.css'))
