import type { MapElement } from '@/api/records/world'

const categoryLabels: Record<string, string> = {
  water: '水域体',
  terrain: '地形地貌',
  nature: '植被景观',
  structure: '古代建筑',
  modern: '现代建筑',
  special: '特殊地标',
}

export const categoryOf = ({ category }: MapElement) => category || 'special'

/**
 * Returns the categories of these elements (rivers, towns and so on), each with its label. They are shown as tabs.
 */
export const categoryTabsOf = (elements: MapElement[]) =>
  Object.fromEntries(
    elements.map(categoryOf).map((category) => [category, categoryLabels[category] ?? category]),
  )
