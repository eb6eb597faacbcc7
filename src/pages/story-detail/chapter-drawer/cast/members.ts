import type { StoryDetail, StoryMember } from '@/api/records/world'
import { isSameId } from '@/api/replies'

export const maxAttendees = 10
export const minAttendees = 2

export const isMain = ({ role_type }: StoryMember) => role_type === 'main'
export const idOf = ({ id }: StoryMember) => String(id)
export const idsAsJson = (members: StoryMember[]) => JSON.stringify(members.map(idOf))

const withRole = (members: StoryMember[] | undefined, role_type: string): StoryMember[] =>
  (members ?? []).map((member) => ({ ...member, role_type }))

/** The same character may be in two lists. Only the first entry is kept. */
const withoutDuplicates = (members: StoryMember[]) =>
  members.filter(({ id }, index) => members.findIndex((other) => isSameId(other.id, id)) === index)

/** Returns the characters that can appear in a new chapter of the story, each with a role. */
export function membersOf(story: StoryDetail): StoryMember[] {
  const members = [
    ...withRole(story.main_characters, 'main'),
    ...withRole(story.supporting_characters, 'supporting'),
  ]
  if (members.length) return withoutDuplicates(members)
  const others = story.characters?.length ? story.characters : story.available_characters
  return withoutDuplicates(others ?? []).map((member) => ({
    ...member,
    role_type: member.role_type || 'supporting',
  }))
}
