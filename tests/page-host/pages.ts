import { createApp, h } from 'vue'
import DialogHost from '@/platform/DialogHost.vue'
import PageStack from '@/platform/PageStack.vue'
import { definePages, reLaunch } from '@/platform/pages'

const pages = {
  'pages/stream/stream': () => import('./stream-page.vue'),
  'pages/comments/comments': () => import('./comments-page.vue'),
  'pages/character/character': () => import('./character-page.vue'),
}
definePages(
  Object.keys(pages).map((path) => ({ path, title: '' })),
  pages,
)
await reLaunch(location.hash.slice(2))
createApp({ render: () => [h(PageStack), h(DialogHost)] }).mount('#app')
