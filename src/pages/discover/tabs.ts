import type { Component } from 'vue'
import ResourceTools from '@/components/resource-tools/resource-tools.vue'
import SharedArticles from './articles/shared-articles.vue'
import CoCreated from './co-created/co-created.vue'
import Moments from './moments/moments.vue'
import Recommended from './recommended/recommended.vue'

interface Tab {
  label: string
  content: Component
  /** What its content is told. */
  props?: Record<string, unknown>
  /** On the home tab as well. */
  atHome?: true
}

/**
 * In the order of the tab row. The content is created when its tab is chosen, and gone with it; it may offer what
 * `TabContent` names.
 */
const table = {
  recommend: { label: '推荐', content: Recommended, atHome: true },
  character: { label: '角色OC', content: CoCreated, props: { kind: 'character' }, atHome: true },
  world: { label: '世界大陆', content: CoCreated, props: { kind: 'world' }, atHome: true },
  comic: { label: '漫画故事', content: CoCreated, props: { kind: 'comic' }, atHome: true },
  moment: { label: '角色动态', content: Moments },
  public_library: { label: '公有库', content: ResourceTools, props: { embedded: true } },
  article: { label: '文章分享', content: SharedArticles },
} satisfies Record<string, Tab>

export type TabKey = keyof typeof table
export const tabs: Record<TabKey, Tab> = table
export const tabKeys = Object.keys(tabs) as TabKey[]
export const isTab = (key: unknown): key is TabKey => typeof key === 'string' && Object.hasOwn(tabs, key)

export interface TabContent {
  /** The page was pulled down. Content that does not offer it is created anew. */
  refresh?: () => Promise<unknown>
  /** The page's end is in sight. */
  loadMore?: () => unknown
}
