import type { Component } from 'vue'
import ResourceTools from '@/components/resource-tools/resource-tools.vue'
import SharedArticles from './articles/shared-articles.vue'
import CoCreated from './co-created/co-created.vue'
import Moments from './moments/moments.vue'
import Recommended from './recommended/recommended.vue'

interface Tab {
  label: string
  content: Component
  props?: Record<string, unknown>
  isOnHomePage?: true
}

/**
 * The tabs in the order in which they are shown. The content of a tab is created when the user opens the tab, and
 * removed when the user leaves it. The content can expose the functions of `TabContent`.
 */
const tabDefinitions = {
  recommend: { label: '推荐', content: Recommended, isOnHomePage: true },
  character: { label: '角色OC', content: CoCreated, props: { kind: 'character' }, isOnHomePage: true },
  world: { label: '世界大陆', content: CoCreated, props: { kind: 'world' }, isOnHomePage: true },
  comic: { label: '漫画故事', content: CoCreated, props: { kind: 'comic' }, isOnHomePage: true },
  moment: { label: '角色动态', content: Moments },
  public_library: { label: '公有库', content: ResourceTools, props: { embedded: true } },
  article: { label: '文章分享', content: SharedArticles },
} satisfies Record<string, Tab>

export type TabKey = keyof typeof tabDefinitions
export const tabs: Record<TabKey, Tab> = tabDefinitions
export const tabKeys = Object.keys(tabs) as TabKey[]
export const isTab = (key: unknown): key is TabKey => typeof key === 'string' && Object.hasOwn(tabs, key)

export interface TabContent {
  /** Called when the user pulls the page down. If this function is missing, the content is created again. */
  refresh?: () => Promise<unknown>
  /** Called when the user has scrolled to the end of the page. */
  loadMore?: () => unknown
}
