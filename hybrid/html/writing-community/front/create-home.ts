import { h, type Component } from 'vue'
import { definePages, reLaunch } from '@/platform/pages'
import CommunityRoot from '../community-root.vue'

const path = 'front/front-page'

/**
 * Returns the community's front page for the service's website. `Discover` is a component of the website. It is shown
 * in the section OC (original characters) of the front page.
 *
 * The app never shows this page, so its code is only loaded when the website shows it.
 */
export function createWritingV2Home(Discover: Component): Component {
  const load = async () => {
    const { default: FrontPage } = await import('./front-page.vue')
    return { default: () => h(FrontPage, { ocSection: Discover }) }
  }
  definePages([{ path, title: '创作社区' }], { [path]: load })
  return {
    setup() {
      void reLaunch(path)
      return () => h(CommunityRoot, { viewsVersion: 0 })
    },
  }
}
