import type { ArticleCommentRow } from '../articles/rows.ts'
import type { Table } from '../core/rows.ts'
import { seedFollows } from './seed/follows.ts'
import { seedNotifications } from './seed/notifications.ts'
import { seedUsers } from './seed/users.ts'
import { newYouthMode, type YouthMode } from './youth-mode.ts'

export function userTables({ articleComments }: { articleComments: Table<ArticleCommentRow> }) {
  const users = seedUsers()
  return {
    users,
    follows: seedFollows(users),
    notifications: seedNotifications({ articleComments, users }),
    endedTokens: {} as Record<string, boolean>,
    /** The settings of youth mode, which limits how long minors can use the app. The keys are user ids. */
    youthModes: { 1: newYouthMode(), 2: newYouthMode() } as Record<string, YouthMode>,
    /** Whether the app offers youth mode to users who have neither turned it on nor hidden the offer. */
    youthPrompt: true,
    /** The code in every text message. `sentCodes` holds the phone numbers to which it was sent. */
    smsCode: '123456',
    sentCodes: {} as Record<string, boolean>,
    newUserReward: { enabled: 1, reward_type: 'vip_days', vip_days: 7, word_count: 0 } as Record<
      string,
      unknown
    >,
  }
}
