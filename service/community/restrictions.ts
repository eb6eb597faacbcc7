import { Refusal, type Call } from '../core/call.ts'
import { timeText } from '../core/times.ts'
import type { Scope } from './rows.ts'

export function restrictionOf({ store, user }: Call, scope: Scope) {
  const restriction = store.restrictions[user.id]?.[scope]
  const isOver = restriction?.expires_at && restriction.expires_at <= timeText()
  return restriction && !isOver ? restriction : null
}

export function checkRestriction(call: Call, scope: Scope) {
  const restriction = restrictionOf(call, scope)
  if (restriction)
    throw new Refusal(`您已被限制${scope === 'publish' ? '发布' : '评论'}：${restriction.reason}`, 403)
}
