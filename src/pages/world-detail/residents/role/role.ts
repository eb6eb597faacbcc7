import type { Id } from '@/api/records/reply'
import type { Candidate, Resident } from '@/api/records/world'
import { isSameId } from '@/api/replies'
import { introOf, nameOf } from '../resident-texts'

/** What somebody is in a world, before it is stored. */
export interface Role {
  /** Of a character who is new there, or else of the resident. */
  ids: { character_id: Id } | { id: Id }
  name: string
  portrait?: string
  title: string
  intro: string
}

const portraitOf = ({ portrait_url, portrait_thumb_url }: Candidate | Resident) =>
  portrait_url || portrait_thumb_url

export const newRole = (candidate: Candidate): Role => ({
  ids: { character_id: candidate.id },
  name: candidate.name || '',
  portrait: portraitOf(candidate),
  title: '',
  intro: candidate.biography || '',
})

export const roleOf = (resident: Resident): Role => ({
  ids: { id: resident.id },
  name: nameOf(resident),
  portrait: portraitOf(resident),
  title: resident.role_title || '',
  intro: introOf(resident),
})

/** Nobody yet, while it is new. */
export const isHeldBy =
  ({ ids }: Role) =>
  ({ id }: Resident) =>
    'id' in ids && isSameId(id, ids.id)

export const isNew = ({ ids }: Role) => 'character_id' in ids
