import type { Speaker } from './speaker'
import type { WaitingMessage } from './useWaitingMessages'

export interface LineTemplates {
  /** Texts about one character, whose name replaces {A}. Each is used for every character. */
  about: readonly string[]
  /** Texts about two characters: the names of a character and of the next one replace {A} and {B}. */
  between: readonly string[]
  maxPairs: number
}

/**
 * Creates the messages that are shown while a meeting is prepared, by filling the characters' names into the
 * templates.
 */
export function waitingMessagesAbout(
  attendants: readonly Speaker[],
  { about, between, maxPairs }: LineTemplates,
): WaitingMessage[] {
  const named = attendants.filter(({ name }) => name)
  const pairs = named.length > 1 ? named.slice(0, maxPairs) : []
  const fillTemplates = (templates: readonly string[], speaker: Speaker, other = speaker) =>
    templates.map((template) => ({
      text: template.replace(/\{([AB])\}/g, (_, letter) => (letter === 'A' ? speaker : other).name!),
      speaker,
    }))
  return [
    ...named.flatMap((speaker) => fillTemplates(about, speaker)),
    ...pairs.flatMap((speaker, index) => fillTemplates(between, speaker, named[(index + 1) % named.length])),
  ]
}
