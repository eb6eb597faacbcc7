import { reactive, ref } from 'vue'
import { api } from '@/api'
import { withSuccessFlag } from '@/api/outcomes'
import type { GuguPlay, AdventureListPage } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { listOrEmpty, numberOrZero, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { DEFAULT_PLAY_COST } from '@/components/character/gugu'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { hasLoginToken } from '@/shell/login-gates'
import type { usePoints } from '../points/usePoints'
import type { PartialAdventure } from './unlock-progress'

const DEFAULT_PLAY_CATEGORIES = [
  '海报封面',
  '形象造型',
  '生活场景',
  '季节节日',
  '漫画手账',
  '艺术风格',
  '职业主题',
  '趣味周边',
]
export const PLAY_STATUS_FILTERS = { all: '全部', unlocked: '已解锁', locked: '待解锁' }
export const PLAY_SORTS = { sort_order: '默认', unlock_asc: '咕咕值低', unlock_desc: '咕咕值高' }
const PLAY_PAGE_SIZE = 12

const categoryChoicesFor = (names: string[]) => [
  { key: '', label: '全部' },
  { key: 'limited', label: '限定奇遇' },
  ...names.map((name) => ({ key: name, label: name })),
]
const categoriesIn = (data: AdventureListPage) =>
  listOrEmpty(data.categories)
    .map((entry) => String(entry.key || entry.label || '').trim())
    .filter(Boolean)

const isUnlockable = ({ is_unlocked, unlock_gugu, progress_target }: GuguPlay) =>
  !is_unlocked && [unlock_gugu, progress_target].some(numberOrZero)

interface LoadedPage {
  adventures: GuguPlay[]
  pageCount: number
}

/** The list of adventures that a character can be sent on, with its filters and pages. */
export function useAdventures(character_id: Id, points: ReturnType<typeof usePoints>) {
  const query = reactive({ page: 1, category: '', keyword: '', status: 'all', sort: 'sort_order' })
  const categoryChoices = ref(categoryChoicesFor(DEFAULT_PLAY_CATEGORIES))
  /** The adventure that the user can unlock next; null if all are unlocked, undefined if this is not known yet. */
  const nextLockedAdventure = ref<PartialAdventure | null>()
  const defaultCost = ref<number | string>(DEFAULT_PLAY_COST)

  /** Whether filters hide some adventures. The list then does not tell whether any adventures are still locked. */
  const isFiltered = () => Boolean(query.category || query.keyword) || query.status !== 'all'

  function readPage(data: AdventureListPage): LoadedPage {
    const names = categoriesIn(data)
    if (names.length) categoryChoices.value = categoryChoicesFor(names)
    if (!categoryChoices.value.some(({ key }) => key === query.category)) query.category = ''
    if ((data.gugu_total ?? null) !== null) points.merge({ total: numberOrZero(data.gugu_total) })
    const adventures = rowsOrEmpty<GuguPlay>(data, 'plays')
    defaultCost.value = adventures[0]?.cost_words || DEFAULT_PLAY_COST
    const pageCount = Number(recordOrEmpty(data.pagination).total_pages) || 1
    const nextTarget = recordOrEmpty(data.next_target)
    const isCompleteList =
      !isFiltered() && (pageCount === 1 || (data.next_target !== undefined && !nextTarget.name))
    nextLockedAdventure.value =
      (nextTarget.name && nextTarget) ||
      adventures.find(isUnlockable) ||
      (isCompleteList ? null : nextLockedAdventure.value)
    return { adventures, pageCount }
  }
  const { value, loading, failed, load, clear } = useRemoteValue<LoadedPage>(
    withSuccessFlag(() => api.getGuguPlays({ character_id, limit: PLAY_PAGE_SIZE, ...query })),
    readPage,
  )

  /**
   * Loads the list with other filters or another page. The old list is removed at once, since it no longer matches.
   */
  function clearAndLoad(change: Partial<typeof query> = {}) {
    Object.assign(query, { page: 1 }, change)
    clear()
    return load()
  }

  /** Reloads the list in the background, while the old one stays visible. */
  async function refresh() {
    if (hasLoginToken() && value.value?.adventures.length) await load()
  }

  return reactive({
    query,
    categoryChoices,
    defaultCost,
    loadedPage: value,
    loading,
    failed,
    nextLockedAdventure,
    clearAndLoad,
    load,
    refresh,
  })
}
