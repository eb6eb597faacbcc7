import { ok, type Endpoint } from '../../core/call.ts'
import { invitedBy, teamLevels } from '../invitations.ts'

export const team: Endpoint = {
  info: ({ store, user }) => {
    const friends = invitedBy(store, user)
    return ok({
      invite_code: user.invite_code,
      balance: user.balance,
      total_invite_users: friends.length,
      vip_invite_users: friends.filter(({ is_vip }) => is_vip).length,
      level: teamLevels.findLast(({ min_users }) => min_users <= friends.length),
    })
  },

  levels: () => ok(teamLevels),
}
