import { parseRecord, isExplicitlyFalse } from '@/api/replies'
import {
  attributeLabel,
  attributeTip,
  MAKEUP_SECTIONS,
  NUMERIC_PARAM_PATTERN,
  sectionLabel,
  sectionPlace,
} from '../model/style-words'
import type { WardrobeSlot } from '../model/wardrobe'

/** Sections within sections; at their ends colours, numbers and switches. */
export type StyleConfig = Record<string, any>
export type ParamValue = string | number | boolean

/** One thing about a style that can be changed. */
export interface StyleParam {
  type: 'color' | 'range' | 'bool'
  /** The keys that lead to it. */
  path: string[]
  label: string
  hint: string
  value: ParamValue
  min: number
  max: number
  /** Where a section begins, its name; empty for what stands in none. */
  header?: string
  /** Where a part of a section begins, its name: an eye has a colour for its shadow and one for its liner. */
  part?: string
}

/** Keys that would lead out of the configuration. */
const outside = ['__proto__', 'constructor', 'prototype']

/** A copy of its own, also of JSON; empty for what is no configuration. */
export function readConfig(value: unknown): StyleConfig {
  const config = parseRecord(value) ?? {}
  return JSON.parse(JSON.stringify(config), (key, part) => (outside.includes(key) ? undefined : part))
}

const isSection = (value: unknown): value is StyleConfig =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const isOn = ({ style, applied }: StyleConfig) => style !== 'none' && !isExplicitlyFalse(applied)
const isColor = (value: unknown) => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

const kinds = ['template_type', 'category']
const descriptions: Record<string, string[]> = {
  clothing: ['style', 'material', 'era', 'gender_fit'],
  other: ['style', 'material'],
}

/** Which keys at the top may be changed. */
function isOffered({ template_type, category }: StyleConfig): (key: string) => boolean {
  if (template_type !== 'makeup') {
    const hidden = descriptions[template_type === 'clothing' ? 'clothing' : 'other']!
    return (key) => !hidden.includes(key)
  }
  const known = Object.hasOwn(MAKEUP_SECTIONS, category) ? category : 'full_face'
  const sections = MAKEUP_SECTIONS[known as keyof typeof MAKEUP_SECTIONS]
  return (key) => sections.includes(key)
}

function typeOf(key: string, value: unknown): StyleParam['type'] | undefined {
  if (isColor(value)) return 'color'
  if (typeof value === 'boolean') return 'bool'
  return typeof value === 'number' && NUMERIC_PARAM_PATTERN.test(key) ? 'range' : undefined
}

function paramsIn(part: StyleConfig, above: string[], isShown: (key: string) => boolean): StyleParam[] {
  if (!isOn(part)) return []
  const keys = Object.keys(part).filter((key) => !kinds.includes(key) && isShown(key))
  return keys.flatMap((key) => {
    const value = part[key]
    const path = [...above, key]
    if (isSection(value)) return paramsIn(value, path, () => true)
    const type = typeOf(key, value)
    if (!type) return []
    const label = attributeLabel(key)
    return [{ type, path, label, hint: attributeTip(label), value, min: 0, max: value > 100 ? 255 : 100 }]
  })
}

/** What can be changed about a style, section by section, and how it stands in `changed`. */
export function styleParams(
  config: StyleConfig,
  { subType }: Pick<WardrobeSlot, 'subType'> = {},
  changed = config,
): StyleParam[] {
  const valueNow = ({ path, value }: StyleParam): ParamValue =>
    path.reduce<any>((part, key) => part?.[key], changed) ?? value
  const params = paramsIn(config, [], isOffered(config))
    .map((param) => ({ ...param, value: valueNow(param) }))
    .sort((one, other) => sectionPlace(one.path[0]!) - sectionPlace(other.path[0]!))
  // There is one of each, and it has hardly any sections.
  if (subType === 'accessory' || subType === 'hand')
    return params.filter(({ label, path }) => label !== '数量' && !path.join('.').includes('count'))

  let before = ['', '']
  return params.map((param) => {
    const { path, label } = param
    const isAlone = path.length === 1
    const [section, part] = isAlone ? [label, label] : [sectionLabel(path[0]!), sectionLabel(path.at(-2)!)]
    const begins = section !== before[0]
    const isNamed = part === (begins ? section : before[1])
    before = [section, part]
    return {
      ...param,
      header: begins ? (isAlone ? '' : section) : undefined,
      part: isNamed ? undefined : part,
    }
  })
}

/** The configuration with its changed values. */
export function withParams(config: StyleConfig, params: Pick<StyleParam, 'path' | 'value'>[]): StyleConfig {
  const changed = readConfig(config)
  for (const { path, value } of params) {
    let part = changed
    for (const key of path.slice(0, -1)) part = isSection(part[key]) ? part[key] : (part[key] = {})
    part[path.at(-1)!] = value
  }
  return changed
}
