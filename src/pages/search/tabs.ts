import type { SourceKind } from './sources/search-result-item'

export type TabKey = 'all' | SourceKind

interface Tab {
  label: string
  placeholder: string
  recommendedTitle: string
}

export const tabs: Record<TabKey, Tab> = {
  all: { label: '综合', placeholder: '搜索角色、文章、话题、征稿等内容', recommendedTitle: '综合推荐' },
  circle: { label: '创作圈', placeholder: '搜索话题、经验和求助', recommendedTitle: '最近帖子' },
  calls: { label: '征稿', placeholder: '搜索征稿名称、主办方或题材', recommendedTitle: '征稿活动' },
  character: { label: '角色', placeholder: '搜索角色OC', recommendedTitle: '热门角色' },
  world: { label: '世界', placeholder: '搜索世界大陆', recommendedTitle: '热门世界' },
  comic: { label: '漫画', placeholder: '搜索漫画故事', recommendedTitle: '热门漫画' },
  article: { label: '文章', placeholder: '搜索文章', recommendedTitle: '热门文章' },
  library: { label: '公有库', placeholder: '搜索公有库', recommendedTitle: '热门公有库' },
  user: { label: '用户', placeholder: '搜索用户名', recommendedTitle: '热门用户' },
}
const tabKeys = Object.keys(tabs) as TabKey[]
export const tabNames = Object.fromEntries(tabKeys.map((key) => [key, tabs[key].label])) as Record<
  TabKey,
  string
>
export const isTab = (key: unknown): key is TabKey => tabKeys.includes(key as TabKey)

/**
 * Whether the tab searches the writing community. When the user switches to or from such a tab, the text of the
 * search is kept. When they switch between two other tabs, it is cleared.
 */
export const isCommunityTab = (key: TabKey) => key === 'circle' || key === 'calls'

/** The kinds of results that the tab 综合 searches for. The user can deselect some of them. */
export const mixedSearchKinds: readonly SourceKind[] = [
  'character',
  'world',
  'comic',
  'article',
  'circle',
  'calls',
  'library',
  'user',
]
/** The kinds of results that the tab 综合 recommends before a search. */
export const recommendedKinds = mixedSearchKinds.filter((kind) => !isCommunityTab(kind))
