import type { PlannedCharacter, PlannedRelation } from '@/api/records/character'
import { parseList, listOrEmpty, recordOrEmpty } from '@/api/replies'

export interface PlannedCast {
  protagonists: PlannedCharacter[]
  supportings: PlannedCharacter[]
}
export type PlannedCastRole = keyof PlannedCast

export const emptyCast = (): PlannedCast => ({ protagonists: [], supportings: [] })
export const hasCharacters = ({ protagonists, supportings }: PlannedCast) =>
  protagonists.length + supportings.length > 0

/** Reads the characters that AI has generated. Missing lists become empty ones. */
export const readCast = (data: unknown): PlannedCast => {
  const { protagonists, supportings } = recordOrEmpty(data)
  return {
    protagonists: listOrEmpty(protagonists).map(recordOrEmpty),
    supportings: listOrEmpty(supportings).map(recordOrEmpty),
  }
}

const mapCast = (
  { protagonists, supportings }: PlannedCast,
  change: (character: PlannedCharacter) => PlannedCharacter,
) => ({
  protagonists: protagonists.map(change),
  supportings: supportings.map(change),
})

export const withoutRelations = (cast: PlannedCast): PlannedCast =>
  mapCast(cast, (character) => {
    const rest = { ...character }
    delete rest.relationships
    return rest
  })

/**
 * Replaces a character, or removes it if `newCharacter` is missing. Relations of other characters refer to this one
 * by name, so they get the new name or are removed. They stay as they are if another character has the same name.
 */
export function replaceOrRemove(
  cast: PlannedCast,
  oldCharacter: PlannedCharacter,
  newCharacter?: PlannedCharacter,
): PlannedCast {
  const replace = (list: PlannedCharacter[]) =>
    newCharacter
      ? list.map((other) => (other === oldCharacter ? newCharacter : other))
      : list.filter((other) => other !== oldCharacter)
  const newCast = { protagonists: replace(cast.protagonists), supportings: replace(cast.supportings) }
  const hasPreviousName = ({ name }: PlannedCharacter) => name === oldCharacter.name
  if ([...newCast.protagonists, ...newCast.supportings].some(hasPreviousName)) return newCast
  const updateRelation = (relation: PlannedRelation) => {
    if (relation.character_name !== oldCharacter.name) return relation
    return newCharacter ? { ...relation, character_name: newCharacter.name ?? '' } : []
  }
  return mapCast(newCast, (character) => {
    const relationships = parseList<PlannedRelation>(character.relationships)
    return relationships ? { ...character, relationships: relationships.flatMap(updateRelation) } : character
  })
}

/**
 * Adds relations to the characters. AI has generated these relations together with the plot, and lists them by the
 * names of the characters.
 *
 * AI may use a name that no character has. The relations under this name go to the first protagonist, unless that one
 * has relations already. `extraFields` are added to each relation.
 */
export function attachPlotRelationships(
  cast: PlannedCast,
  relationships: unknown,
  extraFields: Partial<PlannedRelation> = {},
): PlannedCast {
  const characters = [...cast.protagonists, ...cast.supportings]
  const charactersByName = new Map(characters.map((character) => [character.name, character]))
  const readRelations = (items: unknown): PlannedRelation[] =>
    listOrEmpty(items)
      .filter((item) => charactersByName.has(item?.character_name))
      .map(({ character_name, relationship, description, directional = false }) => ({
        character_name,
        relationship,
        description,
        directional,
        ...extraFields,
      }))

  const relations = new Map<PlannedCharacter, PlannedRelation[]>()
  const unassigned: PlannedRelation[] = []
  for (const [name, items] of Object.entries(recordOrEmpty(relationships))) {
    const character = charactersByName.get(name)
    if (character) relations.set(character, readRelations(items))
    else unassigned.push(...readRelations(items))
  }
  const firstProtagonist = cast.protagonists[0]
  if (firstProtagonist && unassigned.length && !relations.get(firstProtagonist)?.length)
    relations.set(firstProtagonist, unassigned)
  return mapCast(cast, (character) =>
    relations.has(character) ? { ...character, relationships: relations.get(character) } : character,
  )
}
