import type { GuguPoints } from './gugu'
import type { Id } from './reply'

/**
 * A character that a user has created. Most of its traits are codes, and `OC_CODE_LABELS` contains the texts for
 * them.
 */
export interface OcCharacter {
  id: Id
  name?: string
  race_code?: string
  gender?: string
  age?: number | string
  era?: string
  occupation?: string
  /** The character's attitude to the world, as a code. */
  alignment?: string
  motivation?: string
  belief?: string
  /** A code for the relationship status of the character (情感状态), such as single or married. */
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
  /** A small version of the portrait. It only exists if the service has drawn the portrait. */
  portrait_thumb_url?: string
  /** Some replies contain the portrait in this field instead of `portrait_url`. */
  avatar?: string

  heat?: number | string
  like_count?: number | string
  comment_count?: number | string
  share_count?: number | string
  favorite_count?: number | string
  /**
   * `liking` is a percentage from 0 to 100. It fills the ring around the 咕咕值 (points that the user collects with the
   * character).
   */
  stats?: { liking?: number | string }
  publish_type?: 'private' | 'co_create'
  is_deleted?: boolean | number

  /**
   * The occupation as a text, while `occupation` is a code. This field and the next two are only sent when a chat is
   * opened.
   */
  occupation_label?: string
  gender_label?: string
  race_name?: string
}

/** The traits of a character that are stored as codes. `OC_CODE_LABELS` contains the text for each code. */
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
  /** The age exactly as the user has typed it. */
  age: number | string
}

export interface ProfileTexts {
  name: string
  personality: string
  mental_state: string
  biography: string
}

/**
 * The texts that AI has written for a new character. Names are in `names`. Any other text is in the field that it was
 * written for, such as `biography`, or in `content`, `text` or `result`.
 */
export interface GeneratedTexts extends Partial<Omit<ProfileTexts, 'name'>> {
  names?: string[]
  content?: string
  text?: string
  result?: string
}

/** A character together with everything else that its page shows, such as its creator. */
export interface CharacterDetail {
  character: OcCharacter
  creator?: { id?: Id; username?: string; avatar?: string }
  /**
   * Whether the signed-in user has created the character. The next two fields are about the signed-in user as well.
   */
  is_owner?: boolean | number
  is_liked?: boolean | number
  is_favorite?: boolean | number
  gugu?: GuguPoints
}

/**
 * An image of a character. It comes from the character editor, or from an adventure (奇遇) on which the user has sent
 * the character.
 */
export interface Portrait {
  id: Id
  /** The address of the image. Depending on the reply, it is in this field or in one of the next two. */
  url?: string
  image_url?: string
  portrait_url?: string
  portrait_thumb_url?: string
  thumb_url?: string
  /** Whether this is the character's main portrait, which their page and lists show. */
  is_display?: boolean | number | string
  /**
   * Users can send their characters on adventures, and the characters bring back images. This is the name of the
   * adventure from which the image comes.
   */
  play_name?: string
  created_at?: string | number
}

/** The price of a new portrait. All amounts are in credits. */
export interface PortraitCostQuote {
  base_cost: number
  /** The price of the paid clothes and other items in the portrait (付费组件). */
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
  /** The genders that a character of this race can have, as a list or as a text with commas. */
  gender_options?: string[] | string
}
