import type { GuguPoints } from './gugu'
import type { Id } from './reply'

/** A character that a user has made. What it is like stands in codes, named by `OC_CODE_LABELS`. */
export interface OcCharacter {
  id: Id
  name?: string
  race_code?: string
  gender?: string
  age?: number | string
  era?: string
  occupation?: string
  /** Its attitude to the world. */
  alignment?: string
  motivation?: string
  belief?: string
  relationship?: string
  intellect?: string
  family_bg?: string
  wealth?: string
  social?: string
  childhood?: string
  personality?: string
  mental_state?: string
  biography?: string

  portrait_url?: string
  /** Only a portrait painted by the service has one. */
  portrait_thumb_url?: string
  /** Given by some replies in place of the portrait. */
  avatar?: string

  heat?: number | string
  like_count?: number | string
  comment_count?: number | string
  share_count?: number | string
  favorite_count?: number | string
  /** `liking` from 0 to 100. */
  stats?: { liking?: number | string }
  publish_type?: 'private' | 'co_create'
  is_deleted?: boolean | number

  /** Codes as the service reads them out, where a chat begins. */
  occupation_label?: string
  gender_label?: string
  race_name?: string
}

/** What somebody is like, in the codes that the service gives them. */
export type TraitName =
  | 'occupation'
  | 'family_bg'
  | 'wealth'
  | 'alignment'
  | 'social'
  | 'intellect'
  | 'motivation'
  | 'belief'
  | 'childhood'
  | 'relationship'

export interface Traits extends Record<TraitName, string> {
  race_code: string
  gender: string
  era: string
  /** As it was typed. */
  age: number | string
}

export interface ProfileTexts {
  name: string
  personality: string
  mental_state: string
  biography: string
}

/** What the service writes of somebody new: names, or one text in the first filled field. */
export interface GeneratedTexts extends Partial<Omit<ProfileTexts, 'name'>> {
  names?: string[]
  content?: string
  text?: string
  result?: string
}

/** What the page of a character shows. */
export interface CharacterDetail {
  character: OcCharacter
  creator?: { id?: Id; username?: string; avatar?: string }
  /** All three of the reader. */
  is_owner?: boolean | number
  is_liked?: boolean | number
  is_favorite?: boolean | number
  gugu?: GuguPoints
}

/** A picture of a character. */
export interface Portrait {
  id: Id
  /** The first filled one counts. */
  url?: string
  image_url?: string
  portrait_url?: string
  portrait_thumb_url?: string
  thumb_url?: string
  /** The one that stands for the character. */
  is_display?: boolean | number | string
  /** The adventure that it comes from. */
  play_name?: string
  created_at?: string | number
}

/** What the service paints a portrait for, in words. */
export interface PortraitCostQuote {
  base_cost: number
  component_cost: number
  item_discount: number
  is_first_free: boolean
  actual_cost: number
  balance: number
}

export interface Race {
  code?: string
  race_code?: string
  min_age?: number | string
  /** Also as a text with commas. */
  gender_options?: string[] | string
}
