import { computed, reactive } from 'vue'
import type { PointsReply } from '@/api/records/points-mall'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { pointsMallGet } from '../requests'

interface Chip {
  key: string
  label: string
}
const chipsOf = (names: Record<string, string>): Chip[] =>
  Object.entries(names).map(([label, key]) => ({ key, label }))

const goodsTypes = chipsOf({
  全部: '',
  限定妆造: 'virtual_style',
  限定奇遇: 'virtual_gugu',
  实物礼品: 'physical',
})
const priceRanges = chipsOf({
  全部价位: '',
  '1~5 积分': '1-5',
  '6~20 积分': '6-20',
  '21~60 积分': '21-60',
  '61~200 积分': '61-200',
  '200+': '201-9999',
})
const defaultSorts = chipsOf({
  默认排序: 'default',
  积分从低到高: 'price_asc',
  积分从高到低: 'price_desc',
  兑换最多: 'hot',
  最新上架: 'new',
})

const readChips = (value: unknown) =>
  listOrEmpty<Chip | string>(value).map((chip) =>
    typeof chip === 'string' ? { key: chip, label: chip } : chip,
  )

/**
 * The filters above the list of goods. The sort options and tags come from the service; until they are loaded, the
 * default sort options are shown. `onPoints` receives the user's points, which the service sends with the filters.
 */
export function useFilters(onPoints: (data: PointsReply) => void) {
  const {
    value: serviceFilters,
    failed,
    load,
  } = useRemoteValue(
    () => pointsMallGet('goods_filters'),
    (data) => {
      onPoints(data)
      const { sorts, tags, categories } = recordOrEmpty(data)
      return { sorts: readChips(sorts), tags: readChips(listOrEmpty(tags).length ? tags : categories) }
    },
  )
  const chosen = reactive({ type: '', price_range: '', sort: 'default', tag: '' })

  const rows = computed(() => [
    { name: 'type' as const, label: '类型', choices: goodsTypes },
    { name: 'price_range' as const, label: '价位', choices: priceRanges },
    {
      name: 'sort' as const,
      label: '排序',
      choices: serviceFilters.value?.sorts.length ? serviceFilters.value.sorts : defaultSorts,
    },
    {
      name: 'tag' as const,
      label: '标签',
      choices: [{ key: '', label: '全部标签' }, ...(serviceFilters.value?.tags ?? [])],
    },
  ])

  return { chosen, rows, failed, load }
}
