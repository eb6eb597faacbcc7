import type { Id } from './reply'

/** The comic of one chapter. */
export interface ComicProject {
  id: Id
  title?: string
  style_key?: string
  context_note?: string
  is_locked?: number
  /** "pending_audit" and "published" lock it, too. */
  publish_status?: string
}

/** A part of a page, in fractions of its width and height. */
export interface LayoutSlot {
  slot?: number | string
  x?: number
  y?: number
  w?: number
  h?: number
}

/** 768 x 1344 pixels, portrait. */
export interface ComicPage {
  id: Id
  /** From 1. */
  page_no: number
  page_label?: string
  layout_code?: string
  layout_json?: LayoutSlot[]
  frame_json?: StoredPageFrame | null
  /** The frame as a picture, made by the service when the frame was saved. */
  frame_png?: string
  /** The merged page; empty since its last change. */
  image_url?: string
  raw_image_url?: string
  image_width?: number
  image_height?: number
  /** 0 not merged, or changed since; 1 merging, 2 merged, 3 failed. */
  merge_status?: number
  merge_error?: string
}

export interface ComicLayout {
  layout_code: string
  name: string
  /** How many slots it has. */
  shot_count: number | string
}

/** A text is its own key. */
export type ComicStyle = string | { style_key?: string; key?: string; name?: string }

export interface ComicFont {
  family?: string
  url?: string
}

export interface ProjectCharacter {
  id: Id
  name?: string
  /** 0 when there is none. */
  default_portrait_id?: Id
  avatar?: string
}

/** Of the picture in its slot: the pan in percent of the slot. */
export interface ShotCrop {
  zoom: number
  panX: number
  panY: number
}

export interface RoleTarget {
  character_id: Id
  /** 0 for the character's usual one. */
  portrait_id: Id
}

/** What one character does in a shot. */
export interface ActionRole extends RoleTarget {
  action: string
  targets?: RoleTarget[]
  /** The older form of `targets`. */
  target_character_ids?: Id[]
}

export interface ComicShot {
  id: Id
  shot_no: number
  /** The place of its slot in reading order, from 0. */
  slot_index?: number | string
  shot_type?: string
  camera_angle?: string
  /** 0 when there is none. */
  selected_scene_id?: Id
  scene_id?: Id
  selected_scene?: Partial<ComicScene>
  scene_time?: string
  scene_weather?: string
  scene_place?: string
  scene_environment?: string
  scene_lighting?: string
  action_roles_json?: ActionRole[]
  characters?: unknown
  crop?: Partial<ShotCrop>
  shot_image_url?: string
  generated_image_url?: string
  image_width?: number
  image_height?: number
  status?: unknown
  /** 0 not drawn, 1 being drawn, 2 drawn, 3 failed. */
  shot_status?: number
}

export interface LayerShape {
  type: string
  arrow: string
}
export interface LayerStyle {
  /** Pixels on a page that is 520 wide on the screen. */
  fontSize: number
  color: string
  background: string
  borderColor: string
  /** Empty for the usual one. */
  fontFamily: string
  fontWeight: string
}
/** In percent of the page. */
export interface LayerPosition {
  top: number
  left: number
  width: number
  height: number
}

export interface ComicTextLayer {
  id: Id
  /** 0 for one of the whole page. */
  shot_id?: Id
  layer_type: 'bubble' | 'text'
  layer_name?: string
  content?: string
  speaker?: string
  shape_json?: Partial<LayerShape>
  style_json?: Partial<LayerStyle>
  position_json?: Partial<LayerPosition>
  z_index?: number
  auto_generated?: boolean | number
  /** The bubble as a picture, made by the service. */
  bubble_png?: string
}

export interface FrameLine {
  style: string
  color: string
  /** Pixels of the page. */
  width: number
}
export interface Sides<T> {
  top: T
  right: T
  bottom: T
  left: T
}
export interface PageFrame {
  /** Degrees. */
  rotate: number
  /** Fractions of each slot. */
  inset: Sides<number>
  edges: Sides<FrameLine | null>
  /** A line, or none, for each gap between slots. */
  gutters: (FrameLine | null)[]
  gutter_slant: number
}
/** As it comes: older ones have one line for all edges. */
export interface StoredPageFrame extends Partial<FrameLine> {
  rotate?: number
  inset?: Sides<number>
  edges?: Partial<Sides<Partial<FrameLine> | null>>
  gutters?: (Partial<FrameLine> | null)[]
  gutter_slant?: number
}

export interface ComicScene {
  id: Id
  /** The id of older ones. */
  scene_id?: Id
  name: string
  /** 0 on the first level. */
  parent_id?: Id
  scene_type?: number
  sort_order?: number
  scene_place?: string
  scene_environment?: string
  scene_lighting?: string
  scene_atmosphere?: string
  scene_details?: string
  description?: string
}

/** A picture that is waited for, or has just come. */
export interface ComicQueueItem {
  queue_id?: Id
  render_id?: Id
  /** These three are 0 where it belongs to none. */
  shot_id?: Id
  page_id?: Id
  scene_id?: Id
  /** 3 for a local edit. */
  task_type?: number
  /** "waiting", "building", "generating"; then "success" or "failed". */
  status?: string
  status_label?: string
  error_msg?: string
  waiting_reason?: string
  shot_no?: number
  shot_type?: string
  camera_angle?: string
  page_no?: number
}

export interface ShotHistoryItem {
  id: Id
  image_url: string
}
