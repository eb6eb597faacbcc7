import type { Id } from './reply'

export type CreationTabKey = 'character' | 'world' | 'story' | 'history' | 'chat'

/** A tab of the co-creation hub. Users can hide tabs and change their order. */
export interface CreationTab {
  tab_key: CreationTabKey
  tab_label: string
  sort_order: number
  /** 1 if the tab is shown, 0 if the user has hidden it. */
  is_visible: number
}

export interface ChatListEntry {
  session_id: Id
  character_id?: Id
  /** The id of the character, if `character_id` is missing. */
  target_id?: Id
  characterId?: Id
  character_name?: string
  portrait_url?: string
  portrait_thumb_url?: string
  last_message?: string
  last_message_at?: string | number
  /** 1 (or "1") if the user has pinned the chat to the top of the list. */
  is_pinned?: number | string | boolean
}

/** A page that the user has visited recently. */
export interface BrowseHistoryItem {
  id?: Id
  /** The kind of page that was visited: "character", "world" or "story". */
  target_type?: string
  /** The id of the character, world or story. If it is missing, `id` is used. */
  target_id?: Id
  title?: string
  cover?: string
  tag?: string
  type_label?: string
}
