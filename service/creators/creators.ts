/*
 * Keeps a user's points, experience and level in the store and notes each change in the history.
 * The user's creator row comes from `creatorOf`, which adds a newcomer row on first access, so
 * even a lookup can write to the store. The level is not stored but derived from `exp`.
 * `grantRewards` spreads a list of rewards over points, experience and word credits.
 */
import type { CreatorReward } from '../../src/api/records/creator-center.ts'
import { Refusal, type Call } from '../core/call.ts'
import { addRow } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { changeCredits } from '../money/money.ts'
import type { HistoryKind, HistoryRow } from './rows.ts'
import { newcomer } from './seed/creators.ts'

type Caller = Pick<Call, 'store' | 'user'>

export const creatorOf = ({ store, user }: Caller) => (store.creators[user.id] ??= { ...newcomer })

/**
 * Needs `creatorLevels` sorted by rising `min_exp`, with a first value of 0, so that a row is
 * found for any `exp` from 0 up. With the seeded levels, 1880 lies between 1200 and 2200 and gives
 * level 4.
 */
export const levelOf = (call: Caller) =>
  call.store.creatorLevels.findLast(({ min_exp }) => min_exp <= creatorOf(call).exp)!

export const addHistory = ({ store, user }: Caller, kind: HistoryKind, row: Partial<HistoryRow>) =>
  addRow(store.creatorHistories, { ...row, user_id: user.id, kind, created_at: timeText() })

/** Changes the creator's points and notes it in the history. Refuses to spend more points than there are. */
export function changePoints(call: Caller, delta: number, change_name: string, remark = '') {
  const creator = creatorOf(call)
  // Checked before anything changes, so a refusal leaves both balance and history as they were.
  // Spending exactly all points is allowed.
  if (creator.points + delta < 0) throw new Refusal('积分不足')
  creator.points += delta
  addHistory(call, 'points', { change_name, remark, delta })
}

/** Adds experience. Returns the creator's level afterwards, and whether it has risen. */
export function addExperience(call: Caller, delta: number, change_name: string, remark = '') {
  const before = levelOf(call)
  creatorOf(call).exp += delta
  addHistory(call, 'exp', { change_name, remark, change_value: delta })
  const after = levelOf(call)
  // `levelOf` returns the row object from the store, so comparing references is enough. A jump
  // over several levels adds one history row, from the old level to the final one.
  if (after !== before)
    addHistory(call, 'level', {
      level_before: before.level,
      level_after: after.level,
      level_name: after.level_name,
      remark: change_name,
    })
  return { level: after.level, level_up: after !== before }
}

export function grantRewards(call: Caller, rewards: CreatorReward[], reason: string, remark: string) {
  for (const { type, value } of rewards) {
    // Rewards of other types, such as `style` or `badge`, match none of these conditions and
    // change nothing here.
    if (type === 'points') changePoints(call, Number(value), reason, remark)
    if (type === 'exp') addExperience(call, Number(value), reason, remark)
    if (type === 'words') changeCredits(call.store, call.user, Number(value), reason, remark)
  }
}
