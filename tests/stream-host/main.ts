import { createApp, h } from 'vue'
import DialogHost from '@/platform/DialogHost.vue'
import PageStack from '@/platform/PageStack.vue'
import { definePages, reLaunch } from '@/platform/pages'
import '@/styles/tokens.css'
import '@/styles/global.css'
import StreamPage from './stream-page.vue'

const path = 'pages/stream/stream'
definePages([{ path, title: '生成' }], { [path]: async () => ({ default: StreamPage }) })
await reLaunch(path)
createApp({ render: () => [h(PageStack), h(DialogHost)] }).mount('#app')
