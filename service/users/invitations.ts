import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { changeCredits } from '../money/money.ts'
import type { UserRow } from './rows.ts'
import { extendMembership } from './users.ts'

/** The reward that users get when a friend registers with their invitation code. */
export const inviteReward = { reward_type: 'both', vip_days: 3, word_count: 20_000 }

/** The user's share of what invited friends pay, in percent. It rises with the number of these friends. */
export const teamLevels = [
  { level: 1, name: '创作伙伴', min_users: 0, commission_rate: '10.00' },
  { level: 2, name: '金牌伙伴', min_users: 10, commission_rate: '12.50' },
  { level: 3, name: '荣誉伙伴', min_users: 50, commission_rate: '15.00' },
]

export const invitedBy = (store: Store, user: UserRow) =>
  rowsOf(store.users).filter(({ invited_by }) => invited_by === user.id)

export function rewardInviter(store: Store, inviter: UserRow, friend: UserRow) {
  friend.invited_by = inviter.id
  changeCredits(store, inviter, inviteReward.word_count, '邀请奖励', `${friend.username} 已注册`)
  extendMembership(inviter, inviteReward.vip_days)
}
