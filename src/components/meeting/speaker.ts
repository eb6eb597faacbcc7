/** The name and portrait of a character, as far as the meeting needs them. */
export interface Speaker {
  name?: string
  portrait_url?: string
  portrait_thumb_url?: string
}

/** Returns the small portrait if there is one, otherwise the large one. Empty if the character has none. */
export const portraitOf = (speaker: Speaker | undefined) =>
  speaker?.portrait_thumb_url || speaker?.portrait_url || ''
