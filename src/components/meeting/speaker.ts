/** The name and portrait of a character who takes part in a discussion between AI characters. */
export interface Speaker {
  name?: string
  portrait_url?: string
  portrait_thumb_url?: string
}

export const portraitOf = (speaker: Speaker | undefined) =>
  speaker?.portrait_thumb_url || speaker?.portrait_url || ''
