/*
 * Creates the sign-ins and daily tasks that the store starts with. Every task definition becomes
 * one row per user, with the flags for completion and claiming derived from the progress. Dates
 * are counted back from the current day, so the seeded streak is still unbroken whenever the
 * tables are built.
 */
import { tableOf } from '../core/rows.ts'
import { daysAgo } from '../core/times.ts'
import type { SignIns, TaskRow } from './rows.ts'

const dateAgo = (days: number) => daysAgo(days).slice(0, 10)

/** The daily tasks. `done` holds the progress of users 1 and 2. */
const tasks = [
  { task_key: 'consume_words', reward_words: 500, target_count: 5000, done: [1200, 5200] },
  { task_key: 'share_article', reward_words: 300, target_count: 10, done: [3, 0] },
  { task_key: 'comment_article', reward_words: 200, target_count: 5, done: [5, 1] },
  { task_key: 'like_article', reward_words: 100, target_count: 5, done: [7, 0] },
  { task_key: 'like_comment', reward_words: 100, target_count: 5, done: [2, 0] },
]

const seedTasks = () =>
  [1, 2].flatMap((user_id, person) =>
    tasks.map(({ done, ...task }, index): TaskRow => {
      // `person` is 0 for user 1 and 1 for user 2, which is the place of their progress in `done`.
      const current_count = done[person]
      const is_completed = current_count >= task.target_count ? 1 : 0
      // Only `like_article` starts as claimed. The finished `comment_article` of user 1 (5 of 5)
      // can still be claimed.
      const is_reward_claimed = is_completed && task.task_key === 'like_article' ? 1 : 0
      // User 1 gets ids 1 to 5, user 2 gets 6 to 10.
      const id = person * tasks.length + index + 1
      return { ...task, id, user_id, current_count, is_completed, is_reward_claimed }
    }),
  )

/**
 * The streak covers 1 to 3 days ago and `earlier` begins at 6, so days 4 and 5 form a gap.
 */
export const dailyTables = () => ({
  /** Daily sign-ins by user id. User 1 has signed in on the last three days, but not yet today. */
  signIns: {
    1: { streak: 3, last: daysAgo(1), earlier: [6, 7, 8, 9, 12, 13, 20, 33, 34].map(dateAgo) },
  } as Record<string, SignIns>,
  signInRewards: { daily_words: '100', continuous_7_days_vip: '3', continuous_30_days_vip: '15' } as Record<
    string,
    string
  >,
  dailyTasks: tableOf(seedTasks()),
})
