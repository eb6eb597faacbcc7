import type { Id } from './reply'

/** Something that a character may wear: clothes, hair, make-up, an expression or what is behind it. */
export interface CharacterStyle {
  id?: Id
  /** In place of the id in some lists. */
  style_id?: Id
  name?: string
  /** 0 for a free one. */
  word_cost?: number | string
  /** Separated by commas. */
  tags?: string
  style_type?: 'free' | 'paid'
  /** Also as JSON. */
  style_config?: unknown
  /** The reader owns it; so says `from` with "warehouse". */
  is_warehouse?: boolean | number | string
  from?: string
  /** How its owner came by it. */
  source_name?: string
}
