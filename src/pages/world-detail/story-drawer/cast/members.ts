import type { StoryCastMember, StoryCharacter } from '@/api/records/world-story'

export const keyOf = ({ source, id }: StoryCharacter) => `${source}:${id}`
export const isMain = ({ role_type }: StoryCastMember) => role_type === 'main'

export const idsOf = (members: StoryCastMember[]) => JSON.stringify(members.map(({ id }) => id))

/** As every request about the story names its main characters. */
export const mainFields = (cast: StoryCastMember[]) => ({
  main_character_ids: idsOf(cast.filter(isMain)),
  main_character_id: cast.find(isMain)?.id ?? '',
})
