import type { Id } from '@/api/records/reply'
import type { ResidentCandidate, Resident } from '@/api/records/world'
import { isSameId } from '@/api/replies'
import { introOf, nameOf } from '../resident-texts'

/**
 * The role that a character has in one world, as the role sheet shows it. The user can change only its title there. A
 * character with a role in a world is a resident of that world.
 */
export interface Role {
  /**
   * Tells the service which role to save. If the character is being added to the world, this is the id of the
   * character. If the character already has a role in this world, it is the id of that role.
   */
  idParams: { character_id: Id } | { id: Id }
  name: string
  portrait?: string
  title: string
  intro: string
}

const portraitOf = ({ portrait_url, portrait_thumb_url }: ResidentCandidate | Resident) =>
  portrait_url || portrait_thumb_url

export const newRole = (candidate: ResidentCandidate): Role => ({
  idParams: { character_id: candidate.id },
  name: candidate.name || '',
  portrait: portraitOf(candidate),
  title: '',
  intro: candidate.biography || '',
})

export const roleOf = (resident: Resident): Role => ({
  idParams: { id: resident.id },
  name: nameOf(resident),
  portrait: portraitOf(resident),
  title: resident.role_title || '',
  intro: introOf(resident),
})

/** Whether a resident (a character of this world) has this role. Always false for a new role, which has no id yet. */
export const hasRole =
  ({ idParams }: Role) =>
  ({ id }: Resident) =>
    'id' in idParams && isSameId(id, idParams.id)

export const isNew = ({ idParams }: Role) => 'character_id' in idParams
