import type { CharacterStyle } from '@/api/records/character-style'
import { numberOrZero } from '@/api/replies'
import { EXCLUSIVE_SLOTS, WARDROBE_SLOTS, type WardrobeSlot } from '../model/wardrobe'
import { readConfig, styleParams, type StyleConfig } from './style-config'

export interface EquippedEntry {
  style: CharacterStyle
  /** The configuration with the changes of the user. The original one stays in `style.style_config`. */
  params: StyleConfig
  /** Whether the user already owns the item. */
  is_warehouse: boolean
}
/** The items that a character wears, by the id of their slot, such as `hair`. */
export type Equipped = Readonly<Record<string, EquippedEntry>>

/** An item that the character wears, as it is sent to the service for the portrait. */
export interface PortraitItem extends Pick<CharacterStyle, 'id' | 'name'> {
  part_code: string
  slot_index: number
  style_type: 'free' | 'paid'
  is_warehouse: boolean
  /** The original configuration, without the changes of the user. */
  style_config: StyleConfig
  params: StyleConfig
}

export const nameOf = ({ name }: CharacterStyle) => name || '未命名'
export const priceOf = ({ word_cost }: CharacterStyle) => numberOrZero(word_cost)
export const isOwned = ({ is_warehouse, from }: CharacterStyle) =>
  Number(is_warehouse) > 0 || from === 'warehouse'

export function withoutSlots(equipped: Equipped, ...slots: string[]): Equipped {
  return Object.fromEntries(Object.entries(equipped).filter(([slot]) => !slots.includes(slot)))
}

/** Puts an item into a slot, such as `hair`, and takes off the items that cannot be worn together with it. */
export function wear(equipped: Equipped, slot: WardrobeSlot, style: CharacterStyle): Equipped {
  const entry = { style, params: readConfig(style.style_config), is_warehouse: isOwned(style) }
  return { ...withoutSlots(equipped, ...(EXCLUSIVE_SLOTS[slot.id] ?? [])), [slot.id]: entry }
}

/**
 * Returns the settings of a worn item, with the values that the user has chosen. The settings are listed from the
 * original `style_config`, not from `params`: if the user switches off the eye shadow, `params` no longer offers any
 * settings for it, not even the switch that turns it on again.
 */
export function wornParams({ style, params }: EquippedEntry, slot: WardrobeSlot) {
  const originalConfig = readConfig(style.style_config)
  return styleParams(Object.keys(originalConfig).length ? originalConfig : params, slot, params)
}

export function portraitItemsOf(equipped: Equipped): PortraitItem[] {
  return WARDROBE_SLOTS.flatMap(({ id, partCode, slotIndex = 0 }) => {
    const entry = equipped[id]
    if (!entry?.style) return []
    const { style, params, is_warehouse } = entry
    return [
      {
        id: style.id ?? style.style_id,
        name: style.name,
        part_code: partCode,
        slot_index: slotIndex,
        style_type: style.style_type || 'free',
        is_warehouse: Boolean(is_warehouse),
        style_config: readConfig(style.style_config),
        params: readConfig(params),
      },
    ]
  })
}

function slotOf({ part_code, partCode, slot_index, slotIndex }: Record<string, any>) {
  const part = part_code || partCode || ''
  const index = Number(slot_index ?? slotIndex ?? 0)
  const fitting = WARDROBE_SLOTS.filter((slot) => slot.partCode === part || slot.id === part)
  return fitting.find((slot) => (slot.slotIndex ?? 0) === index) ?? fitting[0]
}

/** Dresses the character in the items of a saved portrait. Items that fit into no slot are ignored. */
export function wearPortraitItems(equipped: Equipped, styles: unknown[]): Equipped {
  const worn: Record<string, EquippedEntry> = { ...equipped }
  for (const exported of styles as (Record<string, any> | null)[]) {
    const slot = exported && slotOf(exported)
    if (!slot) continue
    const { id, name, style_type, style_config, params, is_warehouse } = exported
    worn[slot.id] = {
      style: { id, name, style_type: style_type || 'free', style_config },
      params: readConfig(params),
      is_warehouse: Number(is_warehouse) > 0,
    }
  }
  return worn
}
