/** A character as a meeting shows it. */
export interface Speaker {
  name?: string
  portrait_url?: string
  portrait_thumb_url?: string
}

/** For a small picture; empty for somebody without any. */
export const portraitOf = (speaker: Speaker | undefined) =>
  speaker?.portrait_thumb_url || speaker?.portrait_url || ''
