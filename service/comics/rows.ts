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
  /** When a submitted comic is published. */
  review_ends?: string
  /** Words that a reader pays for the chapter. */
  price: number
}

/** Pages, shots, texts and scenes that were deleted belong to project 0: no id is ever given twice. */
interface Part {
  id: number
  project_id: number
}

export interface ComicPageRow extends Part {
  page_label: string
  layout_code: string
  frame_json: Frame | null
  frame_png: string
  /** The page as one picture; empty since its last change. */
  image_url: string
  /** 0: not merged, 1: merging, 2: merged, 3: failed. */
  merge_status: 0 | 1 | 2 | 3
  merge_error: string
  /** Looks that still find it merging. */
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
  /** Its place on the page, by rows from the upper left. */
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
  /** All that were drawn, the oldest first. */
  drawn: string[]
  /** 0: none yet, 1: being drawn, 2: drawn, 3: failed. */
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
  /** Percent of the page. */
  position_json: { top: number; left: number; width: number; height: number }
  z_index: number
  auto_generated: boolean
  bubble_png: string
}

/** A picture that is being drawn, or was. */
export interface ComicRenderRow extends Part {
  shot_id: number
  /** 1: a whole picture, 3: a part of one. */
  task_type: 1 | 3
  /** Looks that still find it on its way. */
  polls: number
  status: 'waiting' | 'generating' | 'success' | 'failed'
  error_msg: string
  words: number
}

/** A chapter that is being cut into pages and shots, or was the last time. */
export interface ComicSplitRow {
  status: 'running' | 'completed' | 'failed'
  /** Looks that still find it running. */
  polls: number
  words: number
  error: string
}

/** What a user has agreed to pay, until something is ordered for it. */
export interface ComicConsentRow {
  user_id: number
  action: string
  quantity: number
  words: number
}
