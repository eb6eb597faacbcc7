import type { StoryCastMember, StoryCharacter } from '@/api/records/world-story'
import { occupationLabels, labelFor } from '@/components/world/occupations'

export const sources = { world_main: '世界主角色', user: '私密角色', co_create: '共创角色' }

export const mostMains = 10
export const mostAttendants = 10

/** Ids repeat from source to source. */
export const keyOf = ({ source, id }: StoryCharacter) => `${source}:${id}`
export const isMain = ({ role_type }: StoryCastMember) => role_type === 'main'
export const identityOf = ({ identity, source }: StoryCharacter) =>
  labelFor(occupationLabels, identity) || sources[source]

/** A story needs somebody from its world and somebody in the lead, who may be another one. */
export const isReady = (cast: StoryCastMember[]) =>
  cast.some(isMain) && cast.some(({ source }) => source === 'world_main')

export const idsOf = (members: StoryCastMember[]) => JSON.stringify(members.map(({ id }) => id))

/** As every request about the story names its main characters. */
export const mainFields = (cast: StoryCastMember[]) => ({
  main_character_ids: idsOf(cast.filter(isMain)),
  main_character_id: cast.find(isMain)?.id ?? '',
})
