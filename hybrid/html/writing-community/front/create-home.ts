import { h, type Component } from 'vue'
import { definePages, reLaunch } from '@/platform/pages'
import CommunityRoot from '../community-root.vue'

const path = 'front/front-page'

/**
 * The community's front page for the service's website, which brings what stands in its section OC. The app never draws
 * it: its code comes when it is drawn.
 */
export function createWritingV2Home(Discover: Component): Component {
  const load = async () => {
    const { default: FrontPage } = await import('./front-page.vue')
    return { default: () => h(FrontPage, { discover: Discover }) }
  }
  definePages([{ path, title: '创作社区' }], { [path]: load })
  return {
    setup() {
      void reLaunch(path)
      return () => h(CommunityRoot, { generation: 0 })
    },
  }
}
