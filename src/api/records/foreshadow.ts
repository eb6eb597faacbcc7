import type { Id } from './reply'

/** A hint in a novel (伏笔) that a later chapter is meant to take up again. */
export interface Foreshadow {
  id: Id
  novel_id?: Id
  name: string
  content: string
  progress?: string
  /** "ongoing", "appeared" or "resolved", shown as 进行中, 已出现 and 已解决. */
  status: string
  /** The number of the chapter that contains this hint. 0 or missing if no chapter does. */
  appeared_chapter?: number
  /** The number of the last chapter that refers to this hint again. 0 or missing if no chapter does. */
  latest_progress_chapter?: number
  chapter_ids?: Id[]
}
