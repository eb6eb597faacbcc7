import type { Id } from './reply'

/** An item of the character editor's wardrobe: clothes, hair, make-up, a facial expression or a background. */
export interface CharacterStyle {
  id?: Id
  /** Some lists contain the id of the item in this field instead of `id`. */
  style_id?: Id
  name?: string
  /** The price in credits. Free items have the price 0. */
  word_cost?: number | string
  /** The tags of the item, separated by commas. */
  tags?: string
  style_type?: 'free' | 'paid'
  /** The settings of the item, such as colours, as a record or as its JSON text. */
  style_config?: unknown
  /** Whether the user owns the item. Some replies set `from` to "warehouse" instead. */
  is_warehouse?: boolean | number | string
  from?: string
  /** Where the user got the item, such as 积分商城. */
  source_name?: string
}
