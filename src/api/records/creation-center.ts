import type { Id } from './reply'

export type CreationTabKey = 'character' | 'world' | 'story' | 'history' | 'chat'

/** A tab of the co-creation hub, as its user has arranged it. */
export interface CreationTab {
  tab_key: CreationTabKey
  tab_label: string
  sort_order: number
  /** 1 or 0. */
  is_visible: number
}

export interface ChatListEntry {
  session_id: Id
  character_id?: Id
  /** The character as well, where `character_id` is missing. */
  target_id?: Id
  characterId?: Id
  character_name?: string
  portrait_url?: string
  portrait_thumb_url?: string
  last_message?: string
  last_message_at?: string | number
  /** 1 or "1". */
  is_pinned?: number | string | boolean
}

/** A page that the user has opened lately. */
export interface PastVisit {
  id?: Id
  /** "character", "world" or "story". */
  target_type?: string
  /** In place of `id`. */
  target_id?: Id
  title?: string
  cover?: string
  tag?: string
  type_label?: string
}
