import type { StoryDetail, StoryMember } from '@/api/records/world'

export const mostAttendants = 10
export const fewestAttendants = 2

export const isMain = ({ role_type }: StoryMember) => role_type === 'main'
export const idOf = ({ id }: StoryMember) => String(id)
export const idsIn = (members: StoryMember[]) => JSON.stringify(members.map(idOf))

const withRole = (members: StoryMember[] | undefined, role_type: string): StoryMember[] =>
  (members ?? []).map((member) => ({ ...member, role_type }))

/** Who may appear in a chapter of the story. */
export function membersOf(story: StoryDetail): StoryMember[] {
  const members = [
    ...withRole(story.main_characters, 'main'),
    ...withRole(story.supporting_characters, 'supporting'),
  ]
  if (members.length) return members
  const others = story.characters?.length ? story.characters : story.available_characters
  return (others ?? []).map((member) => ({ ...member, role_type: member.role_type || 'supporting' }))
}
