import type { WorldConfig } from '../plan'
import { noneOptionNames, type RuleKind } from '../rules/useRules'
import type { Catalogues } from '../useCatalogues'
import { firstWord, nameIn } from '../world-context'

type LoadedCatalogues = Pick<Catalogues, 'options' | 'eraDimensions'>

function eraSummary({ era }: WorldConfig, { eraDimensions }: LoadedCatalogues) {
  const names = eraDimensions.map(
    ({ dim_key, options }) => options.find(({ option_key }) => option_key === era[dim_key])?.option_name,
  )
  return names.filter(Boolean).join(' / ') || '未选择'
}

/** Returns the number of chosen options, or 无 if the user has chosen the option that means "none". */
const countText = (kind: RuleKind, { [kind]: ids }: WorldConfig, { options }: LoadedCatalogues) =>
  ids.some((id) => nameIn(options[kind], id) === noneOptionNames[kind]) ? '无' : `${ids.length}种`

function ruleSummary(config: WorldConfig, catalogues: LoadedCatalogues) {
  const { power_sources, power_level, power_limits } = config
  if (!power_sources.length) return '未配置'
  const parts = [`特殊力量: ${countText('power_sources', config, catalogues)}`]
  if (power_level !== null) parts.push(`等级: ${nameIn(catalogues.options.power_levels, power_level) ?? '-'}`)
  if (power_limits.length) parts.push(`消耗: ${countText('power_limits', config, catalogues)}`)
  return parts.join(' / ')
}

/** The user's choices as the last step shows them, one line for each topic. */
export const summaryOf = (config: WorldConfig, catalogues: LoadedCatalogues) => ({
  时代属性: eraSummary(config, catalogues),
  规则: ruleSummary(config, catalogues),
  地理: '已配置地理形态',
  地图风格: firstWord(nameIn(catalogues.options.map_styles, config.map_style) ?? '-') || '未选择',
})
