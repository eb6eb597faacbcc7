import type { Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import { isSameId, listOrEmpty } from '@/api/replies'
import type { Speaker } from './speaker'

/** Somebody who may sit at the table. */
export interface Member extends Speaker {
  id: Id
}

const entryOf = (row: any): MeetingEntry => ({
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

export const isOwn = ({ is_user, speaker }: MeetingEntry) => is_user || speaker === '我' || speaker === '你'

/** The service keeps the place of an answer that is still being written. */
const isPlaceholder = ({ speaker, content }: MeetingEntry) =>
  speaker === '系统' && content === '等待角色做出回应中…'

export const entriesIn = (rows: unknown) =>
  listOrEmpty(rows)
    .map(entryOf)
    .filter((entry) => !isPlaceholder(entry))

/** What was said before the newest part, as far as the whole tells it. */
export function entriesBefore(fresh: MeetingEntry[], whole: MeetingEntry[]) {
  const start = whole.length - fresh.length
  const isEnd = fresh.every(({ content }, place) => whole[start + place]?.content === content)
  return start > 0 && isEnd ? whole.slice(0, start) : []
}

/** Names may come with a remark: 沈渡（低声）. */
export function speakerIn(members: readonly Member[], { speaker, character_id }: MeetingEntry) {
  const named = (name: string) => members.find((member) => member.name === name)
  return (
    members.find(({ id }) => isSameId(id, character_id)) ??
    named(speaker) ??
    (speaker.includes('（') ? named(speaker.split('（')[0]) : undefined)
  )
}
