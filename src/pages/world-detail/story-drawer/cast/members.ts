import type { StoryCastMember, StoryCharacter } from '@/api/records/world-story'
import { occupationLabels, labelFor } from '@/components/world/occupations'

export const sourceLabels = { world_main: '世界主角色', user: '私密角色', co_create: '共创角色' }

export const maxMainCharacters = 10
export const maxAttendants = 10

/**
 * Returns a key that differs for all characters. The `id` alone is not enough: a character of the world, a private
 * one of the user and a co-created one can have the same `id`.
 */
export const keyOf = ({ source, id }: StoryCharacter) => `${source}:${id}`
export const isMain = ({ role_type }: StoryCastMember) => role_type === 'main'
export const occupationOrSource = ({ identity, source }: StoryCharacter) =>
  labelFor(occupationLabels, identity) || sourceLabels[source]

/** A story needs a main character, and a character from its world. One character can be both. */
export const isCastComplete = (cast: StoryCastMember[]) =>
  cast.some(isMain) && cast.some(({ source }) => source === 'world_main')

export const idsAsJson = (members: StoryCastMember[]) => JSON.stringify(members.map(({ id }) => id))

/**
 * Returns the main characters in the fields that the service expects: the ids of all, and the id of the first one.
 */
export const mainCharacterFields = (cast: StoryCastMember[]) => ({
  main_character_ids: idsAsJson(cast.filter(isMain)),
  main_character_id: cast.find(isMain)?.id ?? '',
})
