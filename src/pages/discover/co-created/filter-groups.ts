import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { replyData, listOrEmpty } from '@/api/replies'
import type { Kind } from './kinds'

export interface FilterGroup {
  key: string
  label: string
  options: { value: string; label: string }[]
}

const characterLabels = {
  era: '时代',
  gender: '性别',
  age: '年龄',
  race_code: '种族',
  occupation: '职业',
  family_bg: '家庭出身',
  wealth: '财富',
  alignment: '阵营',
  social: '社交',
  intellect: '智力',
  motivation: '动机',
  belief: '信仰',
  childhood: '童年',
  relationship: '感情',
}
const comicLabels = { primary_category: '一级分类', secondary_category: '二级分类' }
const mapStyles =
  '奇幻水彩 真实卫星 赛博朋克 现代都市 手绘涂鸦 古风水墨 游戏像素 蒸汽朋克 末日废土 童话绘本 航海羊皮纸 低多边形 暗黑哥特 科幻太空 复古旧地图 极简线条'

/**
 * Returns one group for each label, with the options that the service has sent for it. Groups that the service does
 * not know have no options.
 */
const labelledGroups = (labels: Record<string, string>, groups: unknown): FilterGroup[] =>
  Object.entries(labels).map(([key, label]) => ({
    key,
    label,
    options: listOrEmpty(listOrEmpty(groups).find((group) => group?.key === key)?.options).map((option) => ({
      value: String(option.value),
      label: option.label,
    })),
  }))

function worldGroups(options: Record<string, any>, dimensions: unknown): FilterGroup[] {
  const ruleGroup = (key: string, label: string, list: unknown) =>
    listOrEmpty(list).length
      ? [
          {
            key,
            label,
            options: listOrEmpty(list).map(({ id, name, option_name }) => ({
              value: String(id),
              label: name || option_name,
            })),
          },
        ]
      : []
  return [
    ...listOrEmpty(dimensions).map(({ dim_key, dim_name, options }) => ({
      key: dim_key,
      label: dim_name,
      options: listOrEmpty(options).map(({ option_key, option_name }) => ({
        value: String(option_key),
        label: option_name,
      })),
    })),
    ...ruleGroup('power_sources', '特殊力量', options.power_sources),
    ...ruleGroup('power_level', '等级体系', options.power_levels),
    ...ruleGroup('power_limits', '消耗条件', options.power_limits),
    {
      key: 'map_style',
      label: '地图风格',
      options: mapStyles.split(' ').map((value) => ({ value, label: value })),
    },
  ]
}

/** The filter groups that are shown while the options are loading, or if they cannot be loaded. */
export const defaultGroups: Record<Kind, FilterGroup[]> = {
  world: worldGroups({}, []),
  character: labelledGroups(characterLabels, []),
  comic: labelledGroups(comicLabels, []),
}

function dataOrThrow(reply: ApiReply) {
  if (!hasRequestedData(reply)) throw new Error()
  return replyData(reply)
}

export const groupLoaders: Record<Kind, () => Promise<FilterGroup[]>> = {
  async world() {
    const replies = await Promise.all([api.getWorldViewOptions(), api.getWorldEraDimensions()])
    const [options, eras] = replies.map(dataOrThrow)
    return worldGroups(options, eras.dimensions ?? options.dimensions)
  },
  async character() {
    const { groups, list, options } = dataOrThrow(await api.getDiscoverFilterOptions('character'))
    return labelledGroups(characterLabels, groups ?? list ?? options)
  },
  async comic() {
    const { categories, groups, list } = dataOrThrow(await api.getDiscoverFilterOptions('comic'))
    return labelledGroups(comicLabels, categories ?? groups ?? list)
  },
}
