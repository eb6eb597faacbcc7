import type { Frame } from './frames.ts'

export interface ComicProjectRow {
  id: number
  source: 'novel' | 'worldview'
  chapter_id: number
  title: string
  style_key: string
  context_note: string
  is_locked: 0 | 1
  publish_status: '' | 'pending_audit' | 'published'
  /** The time at which the review passes and the comic is published. */
  review_ends?: string
  /** Credits that a reader pays to unlock the chapter. */
  price: number
}

/**
 * Deleted pages, shots, texts and scenes stay in their table with `project_id` 0, because other rows may still refer
 * to them.
 */
interface Part {
  id: number
  project_id: number
}

export interface ComicPageRow extends Part {
  page_label: string
  layout_code: string
  frame_json: Frame | null
  frame_png: string
  /**
   * The whole page merged into one image. Empty until the page is merged, and again after each change of the page.
   */
  image_url: string
  /** 0: not merged, 1: merging, 2: merged, 3: failed. */
  merge_status: 0 | 1 | 2 | 3
  merge_error: string
  /** The page is merged after the app has asked for its state this many more times. */
  merge_polls: number
}

export interface ActionRoleRow {
  character_id: number
  portrait_id: number
  action: string
  targets: { character_id: number; portrait_id: number }[]
}

export interface ComicShotRow extends Part {
  page_id: number
  shot_no: number
  /**
   * Each page is divided into slots, the areas for pictures. This is the slot that the shot fills, counted from 0 in
   * reading order.
   */
  slot_index: number
  shot_type: string
  camera_angle: string
  selected_scene_id: number
  scene_time: string
  scene_weather: string
  scene_place: string
  scene_environment: string
  scene_lighting: string
  action_roles_json: ActionRoleRow[]
  crop: { zoom: number; panX: number; panY: number }
  shot_image_url: string
  /** The addresses of all images that were drawn for the shot, the oldest first. */
  drawn: string[]
  /** 0: no image, 1: being drawn, 2: drawn, 3: failed. */
  shot_status: 0 | 1 | 2 | 3
}

export interface ComicSceneRow extends Part {
  name: string
  parent_id: number
  scene_type: number
  sort_order: number
  scene_place: string
  scene_environment: string
  scene_lighting: string
  scene_atmosphere: string
  scene_details: string
  description: string
}

export interface ComicLayerRow extends Part {
  page_id: number
  shot_id: number
  layer_type: 'bubble' | 'text'
  layer_name: string
  content: string
  speaker: string
  shape_json: { type?: string; arrow?: string }
  style_json: Record<string, unknown>
  /** In percent of the page. */
  position_json: { top: number; left: number; width: number; height: number }
  z_index: number
  auto_generated: boolean
  bubble_png: string
}

/** A request to draw or to change the image of a shot. */
export interface ComicRenderRow extends Part {
  shot_id: number
  /** 1: draw the whole image, 3: change a part of it. */
  task_type: 1 | 3
  /** The image is ready after the app has asked for its state this many more times. */
  polls: number
  status: 'waiting' | 'generating' | 'success' | 'failed'
  error_msg: string
  words: number
}

/** The last request to divide a chapter into comic pages and shots (single pictures). */
export interface ComicSplitRow {
  status: 'running' | 'completed' | 'failed'
  /** How many more status requests will be told that the chapter is still being divided. */
  polls: number
  words: number
  error: string
}

/** A price that a user has agreed to and paid. Deleted when the request that it pays for arrives. */
export interface ComicConsentRow {
  user_id: number
  action: string
  quantity: number
  words: number
}
