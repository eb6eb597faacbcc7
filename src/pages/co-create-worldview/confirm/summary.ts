import type { WorldConfig } from '../plan'
import { noneOptionNames, type RuleKind } from '../rules/useRules'
import type { Catalogues } from '../useCatalogues'
import { firstWord, nameIn } from '../world-context'

type Known = Pick<Catalogues, 'options' | 'eraDimensions'>

function eraSummary({ era }: WorldConfig, { eraDimensions }: Known) {
  const names = eraDimensions.map(
    ({ dim_key, options }) => options.find(({ option_key }) => option_key === era[dim_key])?.option_name,
  )
  return names.filter(Boolean).join(' / ') || '未选择'
}

/** Of what was chosen; the option that goes with no other says that there is none. */
const countOf = (kind: RuleKind, { [kind]: ids }: WorldConfig, { options }: Known) =>
  ids.some((id) => nameIn(options[kind], id) === noneOptionNames[kind]) ? '无' : `${ids.length}种`

function ruleSummary(config: WorldConfig, known: Known) {
  const { power_sources, power_level, power_limits } = config
  if (!power_sources.length) return '未配置'
  const parts = [`特殊力量: ${countOf('power_sources', config, known)}`]
  if (power_level !== null) parts.push(`等级: ${nameIn(known.options.power_levels, power_level) ?? '-'}`)
  if (power_limits.length) parts.push(`消耗: ${countOf('power_limits', config, known)}`)
  return parts.join(' / ')
}

/** What the author has decided, in a line each. */
export const summaryOf = (config: WorldConfig, known: Known) => ({
  时代属性: eraSummary(config, known),
  规则: ruleSummary(config, known),
  地理: '已配置地理形态',
  地图风格: firstWord(nameIn(known.options.map_styles, config.map_style) ?? '-') || '未选择',
})
