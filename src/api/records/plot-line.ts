import type { Id } from './reply'

export type PlotLineKind = 'main' | 'branch' | 'romance' | 'faction'

/** One of the plot lines that run through a novel, such as a romance. */
export interface PlotLine {
  id: Id
  name: string
  description?: string
  event_count?: number | string
  character_1_name?: string
  /** The name of the faction that the plot line is about. It is shown instead of `name`. */
  faction_name?: string
}

/** The plot line that AI recommends for the next chapter. */
export interface PlotLineRecommendation {
  recommended_line?: { id: Id; type: string; name?: string }
  reason?: string
}

/** An event that moves a plot line forward. The service has found it in the text of a chapter. */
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

/**
 * The progress of a timeline upgrade. The upgrade adds a timeline to a novel that was written before the app had
 * timelines: the service reads all chapters and extracts their events.
 */
export interface TimelineUpgradeStatus {
  needs_upgrade?: number | string
  upgrade_status?: 'pending' | 'processing' | 'completed' | 'failed'
  upgraded_chapter_count?: number
  /** How many percent of the chapters the service has already searched for events. */
  upgrade_progress?: number
  total_chapters?: number
  upgrade_error?: string
}
