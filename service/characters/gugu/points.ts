import type { Call, OpenCall } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import type { GuguLogRow } from './rows.ts'

const dailyLimit = 30
const sum = (rows: GuguLogRow[]) => rows.reduce((total, { delta }) => total + delta, 0)
const isToday = ({ created_at }: GuguLogRow) => created_at.slice(0, 10) === timeText().slice(0, 10)

/**
 * Returns all changes of the user's 咕咕值 with a character, the latest first. 咕咕值 are points that a user collects with
 * each character separately.
 */
export const guguLogsOf = ({ store, user }: OpenCall, character: number) =>
  rowsOf(store.guguLogs)
    .filter(({ user_id, character_id }) => user_id === user?.id && character_id === character)
    .reverse()

/**
 * Returns the 咕咕值 (points that the user collects with a character), and the progress of the tasks that bring more.
 */
export function pointsOf(call: OpenCall, character: number) {
  const logs = guguLogsOf(call, character)
  const today = logs.filter(isToday)
  const countToday = (kind: string) => today.filter((log) => log.kind === kind).length
  const isDone = (kind: string) => logs.some((log) => log.kind === `first_${kind}`)
  return {
    total: sum(logs),
    today_total: sum(today),
    daily_total_cap: dailyLimit,
    today_chat: countToday('chat'),
    today_comic: countToday('comic'),
    today_portrait: countToday('portrait'),
    today_comment: countToday('comment'),
    today_share: countToday('share'),
    first: {
      like: isDone('like'),
      favorite: isDone('favorite'),
      comment: isDone('comment'),
      share: isDone('share'),
    },
    tasks: [
      {
        title: '和TA说说话',
        progress: countToday('chat'),
        target: 1,
        reward: 1,
        completed: countToday('chat') > 0,
      },
      { title: '给TA留一句评论', progress: Math.min(countToday('comment'), 1), target: 1, reward: 1 },
    ],
  }
}

const firstTimeRewards = {
  like: { text: '首次点赞', delta: 2 },
  favorite: { text: '首次收藏', delta: 5 },
  comment: { text: '首次评论', delta: 2 },
  share: { text: '首次分享', delta: 2 },
}
const dailyRewards = { comment: { text: '评论角色', times: 3 }, share: { text: '分享角色', times: 1 } }

/**
 * Adds 咕咕值 up to the daily limit, and returns how many were added. The log gets an entry even if none were added.
 */
export function addPoints(
  call: Call,
  character_id: number,
  kind: string,
  action_text: string,
  points: number,
) {
  const delta = Math.max(0, Math.min(points, dailyLimit - pointsOf(call, character_id).today_total))
  const created_at = timeText()
  addRow(call.store.guguLogs, { user_id: call.user.id, character_id, kind, action_text, delta, created_at })
  return delta
}

/**
 * Awards 咕咕值 when the user likes, comments on or shares a character, or adds it to the favorites. The first time
 * brings a bonus; comments and shares count again every day.
 */
export function awardPoints(call: Call, character: number, kind: keyof typeof firstTimeRewards) {
  const pointsBefore = pointsOf(call, character)
  let delta = 0
  if (!pointsBefore.first[kind])
    delta += addPoints(
      call,
      character,
      `first_${kind}`,
      firstTimeRewards[kind].text,
      firstTimeRewards[kind].delta,
    )
  if (kind === 'comment' || kind === 'share') {
    const { text, times } = dailyRewards[kind]
    if (pointsBefore[`today_${kind}`] < times) delta += addPoints(call, character, kind, text, 1)
  }
  return { awarded: delta > 0, delta, total: pointsBefore.total + delta }
}
