import type { Id } from './reply'

/** The comic of one chapter. */
export interface ComicProject {
  id: Id
  title?: string
  style_key?: string
  /** A note that belongs to the comic. The app does not show it, but sends it back when the comic is saved. */
  context_note?: string
  is_locked?: number
  /** A comic that is "pending_audit" or "published" cannot be edited, even if `is_locked` is not set. */
  publish_status?: string
}

/**
 * The area of a page that one shot (a single picture) fills. The position and size are fractions of the page's width
 * and height.
 */
export interface LayoutSlot {
  slot?: number | string
  x?: number
  y?: number
  w?: number
  h?: number
}

/** A page of a comic. Its image is 768 pixels wide and 1344 pixels high. */
export interface ComicPage {
  id: Id
  page_no: number
  page_label?: string
  layout_code?: string
  layout_json?: LayoutSlot[]
  frame_json?: StoredPageFrame | null
  /**
   * The frame of the page (the lines around its pictures) as an image. The service draws it whenever the frame is
   * saved.
   */
  frame_png?: string
  /** The finished image of the page, with all pictures and texts. It becomes empty when the page is changed. */
  image_url?: string
  raw_image_url?: string
  image_width?: number
  image_height?: number
  /** The state of the page's finished image: 0 missing or outdated, 1 being made, 2 finished, 3 failed. */
  merge_status?: number
  merge_error?: string
}

export interface ComicLayout {
  layout_code: string
  name: string
  /** The number of shots that fit into this layout. */
  shot_count: number | string
}

/** A drawing style. If the service sends a text instead of a record, it is both the name and the key. */
export type ComicStyle = string | { style_key?: string; key?: string; name?: string }

export interface ComicFont {
  family?: string
  url?: string
}

export interface ProjectCharacter {
  id: Id
  name?: string
  /** The portrait that a shot uses if none is selected for the character. 0 if there is no such portrait. */
  default_portrait_id?: Id
  avatar?: string
}

/**
 * The visible part of the image of a shot. `panX` and `panY` move the image, in percent of its width and height after
 * zooming.
 */
export interface ShotCrop {
  zoom: number
  panX: number
  panY: number
}

export interface RoleTarget {
  character_id: Id
  /** The portrait that shows how the character looks, or 0 for the character's usual portrait. */
  portrait_id: Id
}

/** What one character does in a shot, and which other characters the action is aimed at. */
export interface ActionRole extends RoleTarget {
  action: string
  targets?: RoleTarget[]
  /** Older shots have this field instead of `targets`. */
  target_character_ids?: Id[]
}

export interface ComicShot {
  id: Id
  shot_no: number
  /**
   * Each page is divided into areas, its slots. This is the index of the slot that the shot fills, from 0 in reading
   * order.
   */
  slot_index?: number | string
  shot_type?: string
  camera_angle?: string
  /** The scene in which the shot takes place, or 0 if none is selected. */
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
  /** The state of the shot's image: 0 not drawn, 1 being drawn, 2 drawn, 3 failed. */
  shot_status?: number
}

export interface LayerShape {
  type: string
  arrow: string
}
export interface LayerStyle {
  /** The size in pixels on a page that is 520 pixels wide. The text grows and shrinks with the page. */
  fontSize: number
  color: string
  background: string
  borderColor: string
  /** An empty text stands for the default font. */
  fontFamily: string
  fontWeight: string
}
/** The position and size of a text on the page. All values are percentages of the page's width or height. */
export interface LayerPosition {
  top: number
  left: number
  width: number
  height: number
}

export interface ComicTextLayer {
  id: Id
  /** The shot that the text belongs to, or 0 if it belongs to the whole page. */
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
  /** The speech bubble as an image, which the service draws. */
  bubble_png?: string
}

export interface FrameLine {
  style: string
  color: string
  /** The thickness in pixels, on a page that is 768 pixels wide. */
  width: number
}
export interface Sides<T> {
  top: T
  right: T
  bottom: T
  left: T
}
export interface PageFrame {
  /** The angle in degrees by which the frame of each picture is rotated. */
  rotate: number
  /**
   * Each picture fills an area of the page, its slot. This is the distance between the edge of that area and the
   * frame that is drawn inside it, as a fraction of the area's size.
   */
  inset: Sides<number>
  edges: Sides<FrameLine | null>
  /** One entry for each gap between two pictures: the line in the gap, or null if there is none. */
  gutters: (FrameLine | null)[]
  gutter_slant: number
}
/**
 * The frame of a page as the service stores it. Older frames have a single line for all edges, described by `style`,
 * `color` and `width`.
 */
export interface StoredPageFrame extends Partial<FrameLine> {
  rotate?: number
  inset?: Sides<number>
  edges?: Partial<Sides<Partial<FrameLine> | null>>
  gutters?: (Partial<FrameLine> | null)[]
  gutter_slant?: number
}

export interface ComicScene {
  id: Id
  /** Older scenes have their id in this field instead of `id`. */
  scene_id?: Id
  name: string
  /** The scene that contains this one, or 0 for a scene at the top level. */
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

/** An entry in the list of images that the service is drawing or has just drawn. */
export interface ComicQueueItem {
  queue_id?: Id
  render_id?: Id
  /** An image belongs to a shot, a page or a scene. The ids that do not apply are 0. */
  shot_id?: Id
  page_id?: Id
  scene_id?: Id
  /** 3 if only a part of an existing image is drawn again (局部编辑). */
  task_type?: number
  /**
   * "waiting", "building" or "generating" until the image is finished, then "success" or "failed". The app itself
   * adds an image that was just requested, as "queued" or "pending".
   */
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
