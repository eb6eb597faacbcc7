import { reactive, ref } from 'vue'
import { api } from '@/api'
import { withSuccessFlag } from '@/api/outcomes'
import type { GuguPlay, PlayPage } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { listOrEmpty, numberOrZero, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { DEFAULT_PLAY_COST } from '@/components/character/gugu'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { hasLoginToken } from '@/shell/login-gates'
import type { usePoints } from '../points/usePoints'
import type { Goal } from './play-words'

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

const chipsOf = (names: string[]) => [
  { key: '', label: '全部' },
  { key: 'limited', label: '限定奇遇' },
  ...names.map((name) => ({ key: name, label: name })),
]
const categoriesIn = (data: PlayPage) =>
  listOrEmpty(data.categories)
    .map((entry) => String(entry.key || entry.label || '').trim())
    .filter(Boolean)

const isGoal = ({ is_unlocked, unlock_gugu, progress_target }: GuguPlay) =>
  !is_unlocked && [unlock_gugu, progress_target].some(numberOrZero)

interface PlaysPage {
  plays: GuguPlay[]
  last: number
}

/** The adventures that a character can be sent on, a page at a time. */
export function usePlays(character_id: Id, points: ReturnType<typeof usePoints>) {
  const wanted = reactive({ page: 1, category: '', keyword: '', status: 'all', sort: 'sort_order' })
  const chips = ref(chipsOf(DEFAULT_PLAY_CATEGORIES))
  /** What to collect for next; null once there is nothing left, undefined while nobody knows. */
  const goal = ref<Goal | null>()
  const defaultCost = ref<number | string>(DEFAULT_PLAY_COST)

  /** What it leaves out may still be collected. */
  const isNarrowed = () => Boolean(wanted.category || wanted.keyword) || wanted.status !== 'all'

  function read(data: PlayPage): PlaysPage {
    const names = categoriesIn(data)
    if (names.length) chips.value = chipsOf(names)
    if (!chips.value.some(({ key }) => key === wanted.category)) wanted.category = ''
    if ((data.gugu_total ?? null) !== null) points.take({ total: numberOrZero(data.gugu_total) })
    const plays = rowsOrEmpty<GuguPlay>(data, 'plays')
    defaultCost.value = plays[0]?.cost_words || DEFAULT_PLAY_COST
    const last = Number(recordOrEmpty(data.pagination).total_pages) || 1
    const next = recordOrEmpty(data.next_target)
    const isWhole = !isNarrowed() && (last === 1 || (data.next_target !== undefined && !next.name))
    goal.value = (next.name && next) || plays.find(isGoal) || (isWhole ? null : goal.value)
    return { plays, last }
  }
  const { value, loading, failed, load, clear } = useRemoteValue<PlaysPage>(
    withSuccessFlag(() => api.getGuguPlays({ character_id, limit: PLAY_PAGE_SIZE, ...wanted })),
    read,
  )

  /** What was shown before is not what is asked for now. */
  function show(change: Partial<typeof wanted> = {}) {
    Object.assign(wanted, { page: 1 }, change)
    clear()
    return load()
  }

  /** The same once more, without a sign of it. */
  const refresh = async () => void (hasLoginToken() && value.value?.plays.length && (await load()))

  return reactive({ wanted, chips, defaultCost, found: value, loading, failed, goal, show, load, refresh })
}
