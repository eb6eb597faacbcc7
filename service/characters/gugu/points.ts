import type { Call, OpenCall } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import type { GuguLogRow } from './rows.ts'

const cap = 30
const sum = (rows: GuguLogRow[]) => rows.reduce((total, { delta }) => total + delta, 0)
const isToday = ({ created_at }: GuguLogRow) => created_at.slice(0, 10) === timeText().slice(0, 10)

/** The latest first. */
export const guguLogsOf = ({ store, user }: OpenCall, character: number) =>
  rowsOf(store.guguLogs)
    .filter(({ user_id, character_id }) => user_id === user?.id && character_id === character)
    .reverse()

/** What the user has collected with a character. */
export function pointsOf(call: OpenCall, character: number) {
  const logs = guguLogsOf(call, character)
  const today = logs.filter(isToday)
  const todays = (kind: string) => today.filter((log) => log.kind === kind).length
  const isDone = (kind: string) => logs.some((log) => log.kind === `first_${kind}`)
  return {
    total: sum(logs),
    today_total: sum(today),
    daily_total_cap: cap,
    today_chat: todays('chat'),
    today_comic: todays('comic'),
    today_portrait: todays('portrait'),
    today_comment: todays('comment'),
    today_share: todays('share'),
    first: {
      like: isDone('like'),
      favorite: isDone('favorite'),
      comment: isDone('comment'),
      share: isDone('share'),
    },
    tasks: [
      { title: '和TA说说话', progress: todays('chat'), target: 1, reward: 1, completed: todays('chat') > 0 },
      { title: '给TA留一句评论', progress: Math.min(todays('comment'), 1), target: 1, reward: 1 },
    ],
  }
}

const firsts = {
  like: { words: '首次点赞', delta: 2 },
  favorite: { words: '首次收藏', delta: 5 },
  comment: { words: '首次评论', delta: 2 },
  share: { words: '首次分享', delta: 2 },
}
const daily = { comment: { words: '评论角色', times: 3 }, share: { words: '分享角色', times: 1 } }

/** Points beyond the day's limit are not given, but the log tells of them. */
export function addPoints(
  call: Call,
  character_id: number,
  kind: string,
  action_text: string,
  points: number,
) {
  const delta = Math.max(0, Math.min(points, cap - pointsOf(call, character_id).today_total))
  const created_at = timeText()
  addRow(call.store.guguLogs, { user_id: call.user.id, character_id, kind, action_text, delta, created_at })
  return delta
}

/** What a deed brings, the first time and each day. */
export function award(call: Call, character: number, kind: keyof typeof firsts) {
  const before = pointsOf(call, character)
  let delta = 0
  if (!before.first[kind])
    delta += addPoints(call, character, `first_${kind}`, firsts[kind].words, firsts[kind].delta)
  if (kind === 'comment' || kind === 'share') {
    const { words, times } = daily[kind]
    if (before[`today_${kind}`] < times) delta += addPoints(call, character, kind, words, 1)
  }
  return { awarded: delta > 0, delta, total: before.total + delta }
}
