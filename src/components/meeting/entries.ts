import type { Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import { isSameId, listOrEmpty } from '@/api/replies'
import type { Speaker } from './speaker'

/** An AI character who can take part in the discussion. */
export interface MeetingMember extends Speaker {
  id: Id
}

const parseEntry = (row: any): MeetingEntry => ({
  ...row,
  speaker: String(row.speaker || row.name || '角色'),
  character_id: row.character_id ?? null,
  action: String(row.action ?? ''),
  content: String(row.text || row.content || ''),
  is_user: Boolean(row.is_user),
})

export const opinionEntry = (content: string): MeetingEntry => ({
  speaker: '我',
  character_id: null,
  action: '',
  content,
  is_user: true,
})

export const isFromUser = ({ is_user, speaker }: MeetingEntry) =>
  is_user || speaker === '我' || speaker === '你'

/** While a character's reply is being written, the service returns an entry with this text in its place. */
const isPlaceholder = ({ speaker, content }: MeetingEntry) =>
  speaker === '系统' && content === '等待角色做出回应中…'

export const parseEntries = (rows: unknown) =>
  listOrEmpty(rows)
    .map(parseEntry)
    .filter((entry) => !isPlaceholder(entry))

/**
 * Returns the entries that `allEntries` contains before `newEntries`. Returns an empty list if `allEntries` does not
 * end with the new ones.
 */
export function earlierEntries(newEntries: MeetingEntry[], allEntries: MeetingEntry[]) {
  const start = allEntries.length - newEntries.length
  const isEnd = newEntries.every(({ content }, index) => allEntries[start + index]?.content === content)
  return start > 0 && isEnd ? allEntries.slice(0, start) : []
}

/** Finds the speaker by id or by name. A name may be followed by a remark, as in 沈渡（低声）. */
export function findSpeaker(members: readonly MeetingMember[], { speaker, character_id }: MeetingEntry) {
  const findByName = (name: string) => members.find((member) => member.name === name)
  return (
    members.find(({ id }) => isSameId(id, character_id)) ??
    findByName(speaker) ??
    (speaker.includes('（') ? findByName(speaker.split('（')[0]) : undefined)
  )
}
