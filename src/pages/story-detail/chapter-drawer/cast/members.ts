import type { StoryDetail, StoryMember } from '@/api/records/world'
import { isSameId } from '@/api/replies'

export const mostAttendants = 10
export const fewestAttendants = 2

export const isMain = ({ role_type }: StoryMember) => role_type === 'main'
export const idOf = ({ id }: StoryMember) => String(id)
export const idsIn = (members: StoryMember[]) => JSON.stringify(members.map(idOf))

const withRole = (members: StoryMember[] | undefined, role_type: string): StoryMember[] =>
  (members ?? []).map((member) => ({ ...member, role_type }))

/** Some stand in two lists: the first one counts. */
const eachOnce = (members: StoryMember[]) =>
  members.filter(({ id }, place) => members.findIndex((other) => isSameId(other.id, id)) === place)

/** Who may appear in a chapter of the story. */
export function membersOf(story: StoryDetail): StoryMember[] {
  const members = [
    ...withRole(story.main_characters, 'main'),
    ...withRole(story.supporting_characters, 'supporting'),
  ]
  if (members.length) return eachOnce(members)
  const others = story.characters?.length ? story.characters : story.available_characters
  return eachOnce(others ?? []).map((member) => ({ ...member, role_type: member.role_type || 'supporting' }))
}
