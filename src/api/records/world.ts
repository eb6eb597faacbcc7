import type { OcCharacter } from './oc-character'
import type { Id } from './reply'
import type { StoryQuest } from './world-story'

/** A question about the era of a world, and the options from which the author chooses an answer. */
export interface EraDimension {
  dim_key: string
  dim_name: string
  dim_desc?: string
  options: { option_key: string; option_name: string }[]
}

/** An option that the author can choose for a world, such as a source of power or a climate. */
export interface RuleOption {
  id: Id
  name: string
  icon?: string
  /** 0 if there is nothing that the author can fill in for this option. */
  is_customizable?: number
  /** The fields that the author can fill in: the JSON text of `{ fields: RuleOptionField[] }`. */
  fields_json?: string
  /** The suggested levels of power that people in the world can reach: the JSON text of a list of `WorldLevel`. */
  default_levels_json?: string
}

export interface RuleOptionField {
  key: string
  type: 'text' | 'select' | 'textarea'
  default?: string
  placeholder?: string
  options?: string[]
}

export interface WorldLevel {
  name: string
  desc: string
  features: string
}

export interface LevelSystem {
  option_id: Id
  system_name: string
  system_desc: string
  levels: WorldLevel[]
  breakthrough_desc: string
  power_gap_desc: string
  promotion_way: string
}

export interface MapStyle {
  id: Id
  name: string
  icon?: string
}

export interface WorldOptions {
  world_types: RuleOption[]
  map_styles: MapStyle[]
  power_sources: RuleOption[]
  power_levels: RuleOption[]
  power_limits: RuleOption[]
  continents: RuleOption[]
  climates: RuleOption[]
  terrains: RuleOption[]
  domains: RuleOption[]
}

/** Something that the author can place in a cell of a continent, such as a city. */
export interface MapElement {
  id: number
  name: string
  icon: string
  category?: string
}

export interface ContinentTemplate {
  id: number
  name: string
  icon: string
  /** The width of the continent, on a map that is 800 units wide and 600 units high. */
  default_width?: number
  default_height?: number
  grid_rows?: number
  grid_cols?: number
}

/** A continent on the map of a world. Its position and size are percentages of the map's width and height. */
export interface PlacedContinent {
  template_id: number
  world_x_pct: number
  world_y_pct: number
  width_pct: number
  height_pct: number
  rotation: number
  custom_name: string
  custom_desc: string
  z_index: number
}

/**
 * A cell in the grid of a continent. The grid also contains a ring of sea cells around the continent. `x` and `y` are
 * 0 in the first column and row of that ring, so the continent itself begins at 1.
 */
export interface MapCell {
  x: number
  y: number
  element_id: number | null
  region_name: string
  region_desc: string
  is_sea: boolean
  sea_name: string
}

/** The texts that the author has written for a rule of the world. */
export interface RuleConfig {
  option_id: Id
  custom_name: string
  fields: Record<string, string>
}

/**
 * The result of checking a text before it is published. If the text is not compliant, the user sees `label` and
 * `reason`. If `rejected` is set as well, the user sees a general message instead.
 */
export interface ModerationResult {
  is_compliant: boolean
  rejected?: boolean
  label?: string
  reason?: string
}

/**
 * The name of a region on the map of a world. The position is that of its centre. All numbers are percentages of the
 * map's size.
 */
export interface MapMarker {
  name: string
  desc?: string
  x_pct: number
  y_pct: number
  w_pct?: number
  h_pct?: number
}

/** A world. Its own page gets all of these fields, while lists of worlds only contain some of them. */
export interface World {
  id: Id
  name?: string
  description?: string
  user_id?: Id
  creator_name?: string
  username?: string
  creator_avatar?: string
  avatar?: string
  is_creator?: boolean
  can_create_story?: boolean
  /** The drawing style of the world's map. */
  type_name?: string
  /** The characters who live in the world. */
  main_characters?: unknown[]
  visibility?: 'private' | 'public'
  /**
   * The code of the world's era. Only characters of this era can live in the world. If it is missing, all characters
   * can.
   */
  era_type?: string
  era_text?: string
  /** The address of the map, or nothing if the world has no map. */
  map_image_cover?: string
  /** The original image of the map. Only the reply for a single world contains it. */
  map_image_original?: string
  like_count?: number
  is_liked?: boolean | number
  favorite_count?: number
  is_favorite?: boolean | number
  is_favorited?: boolean | number
  comment_count?: number
}

export interface WorldStory {
  id: Id
  title: string
  description?: string
  cover_image?: string
  is_new?: boolean | number
  /** 0 if only the author can see the story. */
  privacy_status?: number
  heat?: number | string
  author_name?: string
  author_avatar?: string
  /** 1 if the story is finished. */
  serial_status?: number
  has_published_comic?: boolean | number | string
  chapter_count?: number
}

export interface StoryMember extends OcCharacter {
  role_type?: string
}

/** A story with the additional fields that its own page needs. */
export interface StoryDetail extends WorldStory {
  worldview_id?: Id
  worldview_name?: string
  author_id?: Id
  primary_category?: string
  secondary_category?: string
  /** The readers for whom the story is written: 1 for men, 2 for women. */
  gender?: number
  is_creator?: boolean | number
  is_liked?: boolean | number
  is_favorited?: boolean | number
  like_count?: number
  favorite_count?: number
  comment_count?: number
  /** The goals of the story. Readers only see the field `background`, as a synopsis. */
  objectives?: StoryQuest | null
  main_characters?: OcCharacter[]
  supporting_characters?: OcCharacter[]
  /**
   * The characters of the story, if `main_characters` and `supporting_characters` are both empty. If this list is
   * empty too, `available_characters` is used.
   */
  characters?: StoryMember[]
  available_characters?: StoryMember[]
  /** The text of the story, if it is not divided into chapters. */
  content?: string
}

/** A character who lives in a world, with the role that the character plays there. */
export interface Resident {
  id: Id
  /**
   * The id of the character. `id` is the id of the character's role in this world, and is needed to change or remove
   * that role.
   */
  character_id?: Id
  character_name?: string
  name?: string
  role_title?: string
  faction?: string
  gender?: string
  age?: number | string
  race_code?: string
  intro?: string
  biography?: string
  personality?: string | string[]
  motivation?: string | string[]
  portrait_thumb_url?: string
  portrait_url?: string
}

/** A character that can be added to those who live in a world. */
export interface ResidentCandidate {
  id: Id
  name?: string
  gender?: string
  age?: number | string
  occupation?: string
  era?: string
  /** "completed" if the character is finished. Old characters have no status and count as finished. */
  status?: string
  biography?: string
  portrait_thumb_url?: string
  portrait_url?: string
}
