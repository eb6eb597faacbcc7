import type { Id } from './reply'

export type PlotLineKind = 'main' | 'branch' | 'romance' | 'faction'

/** One thread of a novel's story. */
export interface PlotLine {
  id: Id
  name: string
  description?: string
  event_count?: number | string
  character_1_name?: string
  /** Of the power that the line is about; shown in place of its name. */
  faction_name?: string
}

/** A line that the next chapter should follow. */
export interface PlotLineRecommendation {
  recommended_line?: { id: Id; type: string; name?: string }
  reason?: string
}

/** What the service found in a chapter that moves a line on. */
export interface PlotLineEvent {
  id: Id
  event_type: string
  event_title: string
  event_description?: string
  chapter_id?: Id
  chapter_num?: number
  chapter_title?: string
  related_chapter_num?: number
  related_main_event_title?: string
}

/** The one-time reading of chapters that were written before there was a timeline. */
export interface TimelineUpgradeStatus {
  needs_upgrade?: number | string
  upgrade_status?: 'pending' | 'processing' | 'completed' | 'failed'
  upgraded_chapter_count?: number
  /** Percent. */
  upgrade_progress?: number
  total_chapters?: number
  upgrade_error?: string
}
