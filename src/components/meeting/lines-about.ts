import type { Speaker } from './speaker'
import type { WaitingLine } from './useWaitingLines'

export interface LineTemplates {
  /** Of everybody who has a name: {A}. */
  about: readonly string[]
  /** Of some of them with whoever sits beside them: {B}. */
  between: readonly string[]
  mostPairs: number
}

/** What may be told of those who take part in a meeting. */
export function linesAbout(
  attendants: readonly Speaker[],
  { about, between, mostPairs }: LineTemplates,
): WaitingLine[] {
  const named = attendants.filter(({ name }) => name)
  const pairs = named.length > 1 ? named.slice(0, mostPairs) : []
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
