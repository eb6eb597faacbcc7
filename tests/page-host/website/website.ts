import { createApp, type Component } from 'vue'
import { getStorage } from '@/platform/storage'
import type { CommunityWindow } from '@/shell/writing-community'
import '../../../hybrid/html/writing-community/main'
import DailyInspiration from './daily-inspiration.vue'
import WebsiteRoot from './website-root.vue'

const community = window as unknown as Required<CommunityWindow> & {
  createWritingV2Home: (Discover: Component) => Component
}

Object.assign(window, {
  DailyInspiration,
  getBanners: () => fetch('/api/banners.php?action=list').then((reply) => reply.json()),
})
await community.startWritingCommunity({
  origin: location.origin,
  token: getStorage('token'),
  userId: 1,
  viewport: { topInset: 0, bottomInset: 0 },
})
const Discover = { render: () => '网站的 OC 栏目' }
createApp(WebsiteRoot, { front: community.createWritingV2Home(Discover) }).mount('#app')
