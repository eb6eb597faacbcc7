/**
 * What AI has found in the text of a chapter, such as new characters. The author can check these findings first. The
 * novel only changes when the app sends them back to the service, together with the saved chapter.
 */
export interface ChapterIntel {
  character_result: CharacterIntel
  foreshadow_result: ForeshadowIntel
  plot_line_result: PlotLineIntel
  timeline_result?: unknown
}

/** The parts of `ChapterIntel`, exactly as the service has sent them. Any part can be missing. */
export type IntelParts = Partial<Record<keyof ChapterIntel, object>>

export interface FoundCharacter {
  name: string
  gender?: string
  age?: string | number
  identity?: string
  biography?: string
  /** The character's current situation. The app shows it as 当前处境. */
  situation_cause?: string
  /** The latest development in the character's situation. The app shows it as 最新进展. */
  situation_progress?: string
}

export interface CharacterIntel {
  status?: string
  differences?: unknown[]
  added_characters?: FoundCharacter[]
  character_status_changes?: FoundCharacter[]
  relationship_changes?: {
    character_a: string
    relationship: string
    character_b: string
    directional?: boolean
    description?: string
  }[]
  next_chapter_required?: string[]
  removed_characters?: string[]
}

export interface ForeshadowIntel {
  new?: { name: string; content: string }[]
  resolved?: string[]
  progressed?: { name: string; progress: string }[]
  mentioned?: string[]
}

export interface PlotLineIntel {
  progress?: unknown[]
  new_lines?: { name: string; description?: string; line_type?: string }[]
  user_events?: PlotEvent[]
  other_events?: PlotEvent[]
}

export interface PlotEvent {
  plot_line_name?: string
  event_title?: string
  event_description?: string
  event_type?: string
}
