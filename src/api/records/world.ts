import type { OcCharacter } from './oc-character'
import type { Id } from './reply'
import type { StoryQuest } from './world-story'

/** One choice in each dimension places a world in time. */
export interface EraDimension {
  dim_key: string
  dim_name: string
  dim_desc?: string
  options: { option_key: string; option_name: string }[]
}

/** A power, a level system or a condition that a world may have. */
export interface RuleOption {
  id: Id
  name: string
  icon?: string
  /** 0 for what has nothing to configure. */
  is_customizable?: number
  /** JSON of `{ fields: RuleOptionField[] }`. */
  fields_json?: string
  /** Of level systems: JSON of a list of `WorldLevel`. */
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

/** What stands in a cell of a continent. */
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
  /** In a world of 800 by 600. */
  default_width?: number
  default_height?: number
  grid_rows?: number
  grid_cols?: number
}

/** A continent on the map of a world; places and sizes in percent of it. */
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

/** A cell of a continent, counted with the ring of sea around it. */
export interface MapCell {
  x: number
  y: number
  element_id: number | null
  region_name: string
  region_desc: string
  is_sea: boolean
  sea_name: string
}

/** What the author has written into a rule. */
export interface RuleConfig {
  option_id: Id
  custom_name: string
  fields: Record<string, string>
}

/** What the check of a text says; `rejected` marks a risk, of which no more is told. */
export interface ModerationResult {
  is_compliant: boolean
  rejected?: boolean
  label?: string
  reason?: string
}

/** A name on the map of a world: its centre and its size in percent of the picture. */
export interface MapMarker {
  name: string
  desc?: string
  x_pct: number
  y_pct: number
  w_pct?: number
  h_pct?: number
}

/** A world as its own page shows it. */
export interface World {
  id: Id
  name?: string
  /** The whole text. */
  description?: string
  user_id?: Id
  creator_name?: string
  username?: string
  creator_avatar?: string
  avatar?: string
  /** Of the reader. */
  is_creator?: boolean
  can_create_story?: boolean
  /** The look of its map. */
  type_name?: string
  /** Those at home in it. */
  main_characters?: unknown[]
  visibility?: 'private' | 'public'
  /** Whose characters may live here: a code, and how it reads. Absent where all may. */
  era_type?: string
  era_text?: string
  /** Absent for a world without a map. */
  map_image_cover?: string
  /** Only its detail has it. */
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
  /** 0: only its author sees it. */
  privacy_status?: number
  heat?: number | string
  author_name?: string
  author_avatar?: string
  /** 1: finished. */
  serial_status?: number
  has_published_comic?: boolean | number | string
  chapter_count?: number
}

/** Somebody in a story, and what they are in it. */
export interface StoryMember extends OcCharacter {
  role_type?: string
}

/** A story as its own page shows it. */
export interface StoryDetail extends WorldStory {
  worldview_id?: Id
  worldview_name?: string
  author_id?: Id
  primary_category?: string
  secondary_category?: string
  /** Whom it is written for: 1 for men, 2 for women. */
  gender?: number
  /** Of the reader. */
  is_creator?: boolean | number
  is_liked?: boolean | number
  is_favorited?: boolean | number
  like_count?: number
  favorite_count?: number
  comment_count?: number
  /** Its background is what readers see of it. */
  objectives?: StoryQuest | null
  main_characters?: OcCharacter[]
  supporting_characters?: OcCharacter[]
  /** Of a story that has neither: those who may appear, in the first filled list. */
  characters?: StoryMember[]
  available_characters?: StoryMember[]
  /** Of a story without chapters. */
  content?: string
}

/** A character at home in a world. */
export interface Resident {
  id: Id
  /** Leads to the character's own page. */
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

/** A character that may come to live in a world. */
export interface Candidate {
  id: Id
  name?: string
  gender?: string
  age?: number | string
  occupation?: string
  era?: string
  /** `completed` once the character is finished; old ones have none. */
  status?: string
  biography?: string
  portrait_thumb_url?: string
  portrait_url?: string
}
