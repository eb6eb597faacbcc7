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
 * Deleted pages, pictures, texts and scenes stay in their table with `project_id` 0, because other rows may still
 * refer to them.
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
   * A single image of the whole page, with all its pictures and texts. Empty until the service has made it ("merged"
   * the page), and again after each change of the page.
   */
  image_url: string
  /** The state of the page's single image. 0: not made, 1: being made, 2: ready, 3: failed. */
  merge_status: 0 | 1 | 2 | 3
  merge_error: string
  /** How many more status requests it takes until the image of the whole page is ready. */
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
   * Each page is divided into slots, the areas for pictures. This is the slot that the picture fills, counted from 0
   * in reading order.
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
  /** The addresses of all images that were drawn for this comic picture, the oldest first. */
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

/** A request to draw a comic picture, or to change a part of it. */
export interface ComicRenderRow extends Part {
  shot_id: number
  /** 1: draw the whole image, 3: change a part of it. */
  task_type: 1 | 3
  /** How many more status requests it takes until the image is ready. */
  polls: number
  status: 'waiting' | 'generating' | 'success' | 'failed'
  error_msg: string
  words: number
}

/** The last request to divide a chapter into comic pages and shots (single pictures). */
export interface ComicSplitRow {
  status: 'running' | 'completed' | 'failed'
  /** How many more status requests are answered with "still running". This simulates the time that AI needs. */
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
