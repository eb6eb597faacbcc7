import type { Id } from './reply'

/** Something planted in a novel that is to come back later. */
export interface Foreshadow {
  id: Id
  novel_id?: Id
  name: string
  content: string
  progress?: string
  /** "ongoing", "appeared" or "resolved". */
  status: string
  /** Chapter numbers; 0 or absent when there is none. */
  appeared_chapter?: number
  latest_progress_chapter?: number
  chapter_ids?: Id[]
}
