import type { Speaker } from './speaker'
import type { WaitingMessage } from './useWaitingMessages'

export interface LineTemplates {
  /** Of everybody who has a name: {A}. */
  about: readonly string[]
  /** Of some of them with whoever sits beside them: {B}. */
  between: readonly string[]
  maxPairs: number
}

/** What may be told of those who take part in a meeting. */
export function waitingMessagesAbout(
  attendants: readonly Speaker[],
  { about, between, maxPairs }: LineTemplates,
): WaitingMessage[] {
  const named = attendants.filter(({ name }) => name)
  const pairs = named.length > 1 ? named.slice(0, maxPairs) : []
  const told = (templates: readonly string[], speaker: Speaker, other = speaker) =>
    templates.map((template) => ({
      text: template.replace(/\{([AB])\}/g, (_, place) => (place === 'A' ? speaker : other).name!),
      speaker,
    }))
  return [
    ...named.flatMap((speaker) => told(about, speaker)),
    ...pairs.flatMap((speaker, place) => told(between, speaker, named[(place + 1) % named.length])),
  ]
}
