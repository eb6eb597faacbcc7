import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import type { WorldConfig } from './plan'
import type { Catalogues } from './useCatalogues'

type NamedOptions = { id: Id; name: string }[]

export const nameIn = (options: NamedOptions, id: Id | null) =>
  options.find((option) => isSameId(option.id, id))?.name

/** Returns the name of a map style without the description that follows it after a space. */
export const firstWord = (name: string) => name.trim().split(/\s+/)[0]!

/**
 * Describes the user's choices to AI, so that the names it suggests suit the world. With `detailed`, the era is
 * described by names instead of keys, and the map style is added.
 */
export function buildWorldContext(
  config: WorldConfig,
  { options, eraDimensions }: Pick<Catalogues, 'options' | 'eraDimensions'>,
  detailed: boolean,
) {
  const eraItem = ([key, chosen]: [string, string]) => {
    if (!detailed) return `${key}=${chosen}`
    const dimension = eraDimensions.find(({ dim_key }) => dim_key === key)
    const option = dimension?.options.find(({ option_key }) => option_key === chosen)
    return `${dimension?.dim_name ?? key}：${option?.option_name ?? chosen}`
  }
  const namesOf = (ids: Id[], all: NamedOptions) => ids.map((id) => nameIn(all, id) ?? id).join('、')
  const style = config.map_style !== null && (nameIn(options.map_styles, config.map_style) ?? '-')

  const lines = [
    ['时代设定', Object.entries(config.era).map(eraItem).join('，')],
    ['特殊力量', namesOf(config.power_sources, options.power_sources)],
    ['等级体系', nameIn(options.power_levels, config.power_level)],
    ['力量限制', namesOf(config.power_limits, options.power_limits)],
    ['地图风格', detailed && style && firstWord(style)],
  ].filter(([, text]) => text)
  return lines.map(([title, text]) => `${title}：${text}`).join('\n') || '用户尚未详细设定世界观。'
}
