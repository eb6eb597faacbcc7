import { parseRecord, isExplicitlyFalse } from '@/api/replies'
import {
  attributeLabel,
  attributeTip,
  MAKEUP_SECTIONS,
  NUMERIC_PARAM_PATTERN,
  sectionLabel,
  sectionIndex,
} from '../model/style-labels'
import type { WardrobeSlot } from '../model/wardrobe'

/** The settings of an item: nested sections with colours, numbers and switches. */
export type StyleConfig = Record<string, any>
export type ParamValue = string | number | boolean

/** A setting of an item that the user can change. */
export interface StyleParam {
  type: 'color' | 'range' | 'bool'
  /** The keys that lead to the value in the configuration. */
  path: string[]
  label: string
  hint: string
  value: ParamValue
  min: number
  max: number
  /**
   * The title of a section of settings, such as 眼部. Only the first setting of a section has it, so that the title is
   * shown once. Empty for a setting that belongs to no section.
   */
  sectionTitle?: string
  /** The title of a part of a section, such as 眼影 in the section 眼部. Only the first setting of the part has it. */
  partTitle?: string
}

/** Keys that are removed from configurations, because writing to them could change the prototype of all objects. */
const prototypeKeys = ['__proto__', 'constructor', 'prototype']

/**
 * Returns a copy of a configuration, which may also be given as JSON. Invalid values become an empty configuration.
 */
export function readConfig(value: unknown): StyleConfig {
  const config = parseRecord(value) ?? {}
  return JSON.parse(JSON.stringify(config), (key, part) => (prototypeKeys.includes(key) ? undefined : part))
}

const isSection = (value: unknown): value is StyleConfig =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const isOn = ({ style, applied }: StyleConfig) => style !== 'none' && !isExplicitlyFalse(applied)
const isColor = (value: unknown) => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value)

const typeKeys = ['template_type', 'category']
/** Keys with information about an item, such as its material. They are no settings, so the user does not see them. */
const descriptiveKeys: Record<string, string[]> = {
  clothing: ['style', 'material', 'era', 'gender_fit'],
  other: ['style', 'material'],
}

/** Returns a function that decides which top-level keys of a configuration the user can change. */
function topLevelFilter({ template_type, category }: StyleConfig): (key: string) => boolean {
  if (template_type !== 'makeup') {
    const hiddenKeys = descriptiveKeys[template_type === 'clothing' ? 'clothing' : 'other']!
    return (key) => !hiddenKeys.includes(key)
  }
  const knownCategory = Object.hasOwn(MAKEUP_SECTIONS, category) ? category : 'full_face'
  const sections = MAKEUP_SECTIONS[knownCategory as keyof typeof MAKEUP_SECTIONS]
  return (key) => sections.includes(key)
}

function controlTypeOf(key: string, value: unknown): StyleParam['type'] | undefined {
  if (isColor(value)) return 'color'
  if (typeof value === 'boolean') return 'bool'
  return typeof value === 'number' && NUMERIC_PARAM_PATTERN.test(key) ? 'range' : undefined
}

function paramsIn(
  part: StyleConfig,
  parentPath: string[],
  isEditable: (key: string) => boolean,
): StyleParam[] {
  if (!isOn(part)) return []
  const keys = Object.keys(part).filter((key) => !typeKeys.includes(key) && isEditable(key))
  return keys.flatMap((key) => {
    const value = part[key]
    const path = [...parentPath, key]
    if (isSection(value)) return paramsIn(value, path, () => true)
    const type = controlTypeOf(key, value)
    if (!type) return []
    const label = attributeLabel(key)
    return [{ type, path, label, hint: attributeTip(label), value, min: 0, max: value > 100 ? 255 : 100 }]
  })
}

/** Returns the settings that the user can change, sorted by section, with their values from `currentConfig`. */
export function styleParams(
  config: StyleConfig,
  { subType }: Pick<WardrobeSlot, 'subType'> = {},
  currentConfig = config,
): StyleParam[] {
  const currentValue = ({ path, value }: StyleParam): ParamValue =>
    path.reduce<any>((part, key) => part?.[key], currentConfig) ?? value
  const params = paramsIn(config, [], topLevelFilter(config))
    .map((param) => ({ ...param, value: currentValue(param) }))
    .sort((one, other) => sectionIndex(one.path[0]!) - sectionIndex(other.path[0]!))
  // An accessory has too few settings for section titles. Settings that count something, such as 数量, are left out,
  // because an accessory is worn only once.
  if (subType === 'accessory' || subType === 'hand')
    return params.filter(({ label, path }) => label !== '数量' && !path.join('.').includes('count'))

  let previousTitles = ['', '']
  return params.map((param) => {
    const { path, label } = param
    const isTopLevel = path.length === 1
    const [section, part] = isTopLevel ? [label, label] : [sectionLabel(path[0]!), sectionLabel(path.at(-2)!)]
    const beginsSection = section !== previousTitles[0]
    const isPartTitleShown = part === (beginsSection ? section : previousTitles[1])
    previousTitles = [section, part]
    return {
      ...param,
      sectionTitle: beginsSection ? (isTopLevel ? '' : section) : undefined,
      partTitle: isPartTitleShown ? undefined : part,
    }
  })
}

export function withParams(config: StyleConfig, params: Pick<StyleParam, 'path' | 'value'>[]): StyleConfig {
  const changedConfig = readConfig(config)
  for (const { path, value } of params) {
    let part = changedConfig
    for (const key of path.slice(0, -1)) part = isSection(part[key]) ? part[key] : (part[key] = {})
    part[path.at(-1)!] = value
  }
  return changedConfig
}
