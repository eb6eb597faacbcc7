import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { meetingPrice } from '../../core/prices.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { changeCredits } from '../../money/money.ts'
import type { MeetingLine, MeetingRow } from '../rows.ts'
import { answerTo, meetingLines } from '../seed/meeting-lines.ts'
import { worldOf } from './page.ts'

const idsIn = (text: unknown): unknown[] => JSON.parse(String(text || '[]'))

/** Returns the characters with these ids, with the fields that the app shows in the cast of a story. */
function membersOf({ store, user }: Call, worldId: number, ids: unknown[], mainIds: unknown[]) {
  return ids.flatMap((id) => {
    const character = store.ocCharacters[String(id)]
    if (!character) return []
    const resident = rowsOf(store.residents).find(
      (row) => row.worldview_id === worldId && row.character_id === character.id,
    )
    const { name, portrait_url, portrait_thumb_url } = character
    const source = character.user_id === user.id ? 'user' : 'co_create'
    return {
      id: character.id,
      source: resident ? 'world_main' : source,
      name,
      identity: resident?.role_title ?? '',
      portrait_url,
      portrait_thumb_url,
      role_type: mainIds.map(String).includes(String(id)) ? 'main' : 'supporting',
    }
  })
}

function meetingOf({ store, user, body }: Call) {
  const meeting = store.meetings[String(body.task_id)]
  if (meeting?.user_id !== user.id) throw new Refusal('会议不存在或已结束', 404)
  return meeting
}

function discuss({ store }: Call, { payload, turn }: MeetingRow): MeetingLine[] {
  const speakers = payload.attending_characters as { id: number; name: string }[]
  const lines = meetingLines(turn > 1)
  if (payload.user_opinion) lines.unshift({ action: '', content: answerTo(payload.user_opinion) })
  return lines.map((line, index) => {
    const { id, name } = speakers[index % speakers.length]
    return { speaker: name, character_id: store.ocCharacters[id] ? id : null, is_user: false, ...line }
  })
}

/**
 * Ends a meeting, a discussion between characters that AI writes. At the start, `meetingPrice` credits were reserved
 * for it. Those that the discussion did not use are refunded, or all of them if the meeting has failed.
 */
function finishMeeting(call: Call, meeting: MeetingRow) {
  const { store, user } = call
  const refund = (credits: number) => changeCredits(store, user, credits, '角色会议结余返还')
  if (store.meetingFailure) {
    meeting.status = 3
    meeting.error_msg = store.meetingFailure
    return refund(meetingPrice)
  }
  const discussion = discuss(call, meeting)
  const actual_cost = 400 + discussion.reduce((sum, { content }) => sum + content.length, 0)
  refund(meetingPrice - actual_cost)
  const { user_opinion, before } = meeting.payload as { user_opinion: string; before: MeetingLine[] }
  const userLine = { speaker: '我', character_id: null, action: '', content: user_opinion, is_user: true }
  meeting.status = 2
  meeting.result = {
    discussion,
    full_discussion: [...before, ...(user_opinion ? [userLine] : []), ...discussion],
    actual_cost,
    word_count_remaining: user.word_count,
  }
}

const meetingReply = ({ status, result, error_msg }: MeetingRow) => ok({ status, result, error_msg })

/**
 * Starts a meeting, in which characters discuss the next chapter of a story. Without `story_id`, they discuss a new
 * story.
 */
export function startMeeting(call: Call, story_id?: number) {
  const { store, user, body } = call
  const world = worldOf(call, body.worldview_id)
  const mainIds = idsIn(body.main_character_ids)
  const attending = membersOf(call, world.id, idsIn(body.attending_character_ids), mainIds)
  if (attending.length < 2 || attending.length > 10) throw new Refusal('参会角色数量必须在 2-10 个之间')
  const parent = body.parent_task_id ? store.meetings[String(body.parent_task_id)] : undefined
  const { id, turn } = addRow<MeetingRow>(store.meetings, {
    user_id: user.id,
    worldview_id: world.id,
    story_id,
    turn: (parent?.turn ?? 0) + 1,
    created_at: timeText(),
    payload: {
      gender: Number(body.gender),
      appearing_characters: membersOf(call, world.id, idsIn(body.appearing_character_ids), mainIds),
      attending_characters: attending,
      user_opinion: String(body.user_opinion ?? ''),
      before: parent?.result?.full_discussion ?? [],
    },
    polls: store.meetingPolls,
    status: 1,
    error_msg: '',
    result: null,
  })
  return { task_id: id, turn }
}

/**
 * Returns the state of a meeting (a discussion of the characters, written by AI). The meeting only ends after a few
 * of these calls, to simulate the time that AI needs.
 */
export function pollMeeting(call: Call) {
  const meeting = meetingOf(call)
  if (meeting.status === 1 && meeting.polls-- <= 0) finishMeeting(call, meeting)
  return meeting
}

/**
 * The actions of meetings in which characters discuss a new story. If the user leaves the page and returns later, the
 * app finds the meeting again with `get_latest_meeting_task`.
 */
export const meetings: Endpoint = {
  start_character_meeting: (call) => ok(startMeeting(call)),
  query_meeting_task: (call) => meetingReply(pollMeeting(call)),

  mark_meeting_task_timeout: (call) => {
    const meeting = meetingOf(call)
    if (meeting.status !== 1) return meetingReply(meeting)
    meeting.status = 3
    changeCredits(call.store, call.user, meetingPrice, '角色会议超时退回')
    return meetingReply(meeting)
  },

  mark_meeting_task_read: (call) => {
    meetingOf(call)
    return ok()
  },

  get_latest_meeting_task: (call) => {
    const { store, user, body } = call
    const world = worldOf(call, body.worldview_id)
    const task = rowsOf(store.meetings).findLast(
      ({ user_id, worldview_id, story_id, has_story }) =>
        user_id === user.id && worldview_id === world.id && !story_id && !has_story,
    )
    return ok({ task: task ? { ...task, task_id: task.id } : null })
  },
}
