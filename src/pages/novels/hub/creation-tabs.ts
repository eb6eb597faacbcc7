import type { CreationTab, CreationTabKey } from '@/api/records/creation-center'
import { listOrEmpty } from '@/api/replies'

const createDefaultTab = (tab_key: CreationTabKey, tab_label: string, sort_order: number): CreationTab => ({
  tab_key,
  tab_label,
  sort_order,
  is_visible: 1,
})

export const DEFAULT_CREATION_TABS: readonly CreationTab[] = [
  createDefaultTab('character', '角色/OC', 0),
  createDefaultTab('world', '世界', 1),
  createDefaultTab('story', '故事', 2),
  createDefaultTab('history', '历史', 3),
  createDefaultTab('chat', '聊过', 4),
]

/**
 * Returns all five tabs in the order that the user has chosen. Missing or invalid values are replaced by the
 * defaults.
 */
export function normalizeCreationTabs(list: unknown): CreationTab[] {
  const stored = new Map(listOrEmpty<Partial<CreationTab>>(list).map((entry) => [entry?.tab_key, entry]))
  return DEFAULT_CREATION_TABS.map((defaultTab) => {
    const { tab_label, sort_order = NaN, is_visible } = stored.get(defaultTab.tab_key) ?? {}
    const order = Number(sort_order)
    return {
      tab_key: defaultTab.tab_key,
      tab_label: String(tab_label ?? '').trim() || defaultTab.tab_label,
      sort_order: Number.isFinite(order) ? order : defaultTab.sort_order,
      is_visible: is_visible !== undefined && Number(is_visible) === 0 ? 0 : 1,
    }
  }).sort((one, other) => one.sort_order - other.sort_order)
}

export const visibleCreationTabs = (list: readonly CreationTab[]) =>
  list.filter(({ is_visible }) => is_visible !== 0)
