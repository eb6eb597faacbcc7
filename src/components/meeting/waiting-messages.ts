import type { Speaker } from './speaker'
import type { WaitingLine } from './useWaitingMessages'

export interface MessageTemplates {
  /** Texts about one character, whose name replaces {A}. Each is used for every character. */
  about: readonly string[]
  /** Texts about two characters: the names of a character and of the next one replace {A} and {B}. */
  between: readonly string[]
  maxPairs: number
}

/**
 * Creates messages that entertain the user while AI is working, by filling the characters' names into the templates.
 */
export function waitingMessagesAbout(
  participants: readonly Speaker[],
  { about, between, maxPairs }: MessageTemplates,
): WaitingLine[] {
  const namedSpeakers = participants.filter(({ name }) => name)
  const pairs = namedSpeakers.length > 1 ? namedSpeakers.slice(0, maxPairs) : []
  const fillTemplates = (templates: readonly string[], speaker: Speaker, other = speaker) =>
    templates.map((template) => ({
      text: template.replace(/\{([AB])\}/g, (_, letter) => (letter === 'A' ? speaker : other).name!),
      speaker,
    }))
  return [
    ...namedSpeakers.flatMap((speaker) => fillTemplates(about, speaker)),
    ...pairs.flatMap((speaker, index) =>
      fillTemplates(between, speaker, namedSpeakers[(index + 1) % namedSpeakers.length]),
    ),
  ]
}
