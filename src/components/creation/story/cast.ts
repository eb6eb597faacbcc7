import type { PlannedCharacter, PlannedRelation } from '@/api/records/character'
import { parseList, listOrEmpty, recordOrEmpty } from '@/api/replies'

export interface Cast {
  protagonists: PlannedCharacter[]
  supportings: PlannedCharacter[]
}
export type CastRole = keyof Cast

export const emptyCast = (): Cast => ({ protagonists: [], supportings: [] })
export const hasCharacters = ({ protagonists, supportings }: Cast) =>
  protagonists.length + supportings.length > 0

/** As the service has invented it. */
export const readCast = (data: unknown): Cast => {
  const { protagonists, supportings } = recordOrEmpty(data)
  return {
    protagonists: listOrEmpty(protagonists).map(recordOrEmpty),
    supportings: listOrEmpty(supportings).map(recordOrEmpty),
  }
}

const mapCast = (
  { protagonists, supportings }: Cast,
  change: (character: PlannedCharacter) => PlannedCharacter,
) => ({
  protagonists: protagonists.map(change),
  supportings: supportings.map(change),
})

export const withoutRelations = (cast: Cast): Cast =>
  mapCast(cast, (character) => {
    const rest = { ...character }
    delete rest.relationships
    return rest
  })

/** Relations to a character follow it to another name, and go with it. */
export function replaceCharacter(cast: Cast, former: PlannedCharacter, next?: PlannedCharacter): Cast {
  const replace = (list: PlannedCharacter[]) =>
    next ? list.map((other) => (other === former ? next : other)) : list.filter((other) => other !== former)
  const changed = { protagonists: replace(cast.protagonists), supportings: replace(cast.supportings) }
  const isMeant = ({ name }: PlannedCharacter) => name === former.name
  if ([...changed.protagonists, ...changed.supportings].some(isMeant)) return changed
  const follow = (relation: PlannedRelation) => {
    if (relation.character_name !== former.name) return relation
    return next ? { ...relation, character_name: next.name ?? '' } : []
  }
  return mapCast(changed, (character) => {
    const relationships = parseList<PlannedRelation>(character.relationships)
    return relationships ? { ...character, relationships: relationships.flatMap(follow) } : character
  })
}

/**
 * Gives the characters the relations that came with a plot, by their names. Those under a name that nobody has belong to
 * the first protagonist, unless some came under that protagonist's own name. `more` is what every relation has besides.
 */
export function withRelations(cast: Cast, relationships: unknown, more: Partial<PlannedRelation> = {}): Cast {
  const characters = [...cast.protagonists, ...cast.supportings]
  const byName = new Map(characters.map((character) => [character.name, character]))
  const readRelations = (items: unknown): PlannedRelation[] =>
    listOrEmpty(items)
      .filter((item) => byName.has(item?.character_name))
      .map(({ character_name, relationship, description, directional = false }) => ({
        character_name,
        relationship,
        description,
        directional,
        ...more,
      }))

  const relations = new Map<PlannedCharacter, PlannedRelation[]>()
  const nobodys: PlannedRelation[] = []
  for (const [name, items] of Object.entries(recordOrEmpty(relationships))) {
    const character = byName.get(name)
    if (character) relations.set(character, readRelations(items))
    else nobodys.push(...readRelations(items))
  }
  const first = cast.protagonists[0]
  if (first && nobodys.length && !relations.get(first)?.length) relations.set(first, nobodys)
  return mapCast(cast, (character) =>
    relations.has(character) ? { ...character, relationships: relations.get(character) } : character,
  )
}
