import { daysAgo } from '../../core/times.ts'
import type { Restriction, Scope } from '../rows.ts'

/** Restrictions by user id. User 3 may not comment, user 4 may not publish. */
export const seedRestrictions = (): Record<string, Partial<Record<Scope, Restriction>>> => ({
  1: {},
  2: {},
  3: { comment: { reason: '多次发布与稿件无关的广告', expires_at: daysAgo(-5) } },
  4: { publish: { reason: '转载他人稿件', expires_at: daysAgo(-30) } },
})
