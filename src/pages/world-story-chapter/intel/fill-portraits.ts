import type { Id } from '@/api/records/reply'
import type { CastMember, WorldChapterIntel } from '@/api/records/world-story'
import { isSameId, listOrEmpty } from '@/api/replies'

function portraitIn(cast: CastMember[], name: string | undefined, id: Id | undefined) {
  const member =
    (id && cast.find(({ character_id }) => isSameId(character_id, id))) ||
    (name && cast.find((other) => other.name === name)) ||
    undefined
  return member?.portrait_url || member?.portrait_thumb_url || undefined
}

/**
 * Adds portraits to the characters in the intel, which is what AI has found in the text of a chapter. If the service
 * has sent no portrait for a character, the one from `cast` is used.
 */
export function fillIntelPortraits(record: WorldChapterIntel, cast: CastMember[]): WorldChapterIntel {
  for (const memory of listOrEmpty(record.character_new_memories))
    if (!memory.portrait_url && !memory.portrait_thumb_url)
      memory.portrait_url = portraitIn(cast, memory.name, memory.character_id)
  for (const change of listOrEmpty(record.relationship_changes))
    for (const side of ['from', 'to'] as const)
      if (!change[`${side}_portrait_url`] && !change[`${side}_portrait_thumb_url`])
        change[`${side}_portrait_url`] = portraitIn(
          cast,
          change[`${side}_name`],
          change[`${side}_character_id`],
        )
  return record
}
