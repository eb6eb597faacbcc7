import { Refusal, type Call } from '../core/call.ts'
import { daysAgo, timeText } from '../core/times.ts'
import type { Restriction } from './rows.ts'

export type Scope = 'publish' | 'comment'

/** By user: the third may not comment, the fourth may not post. */
export const seedRestrictions = (): Record<string, Partial<Record<Scope, Restriction>>> => ({
  3: { comment: { reason: '多次发布与稿件无关的广告', expires_at: daysAgo(-5) } },
  4: { publish: { reason: '转载他人稿件', expires_at: daysAgo(-30) } },
})

export function restrictionOf({ store, user }: Call, scope: Scope) {
  const restriction = store.restrictions[user.id]?.[scope]
  const isOver = restriction?.expires_at && restriction.expires_at <= timeText()
  return restriction && !isOver ? restriction : null
}

export function mustBeAllowed(call: Call, scope: Scope) {
  const restriction = restrictionOf(call, scope)
  if (restriction)
    throw new Refusal(`您已被限制${scope === 'publish' ? '发布' : '评论'}：${restriction.reason}`, 403)
}
