/*
 * Answers the actions for the daily sign-in and the daily tasks. The store keeps sign-ins in a
 * short form, and `statusOf` expands it to a list of dates that the status, month and sign-in
 * actions share. Signing in writes the expanded list back and then grants words and membership
 * days. The refusals in these actions are thrown before anything is changed.
 */
import { ok, Refusal, type Call, type Endpoint } from '../core/call.ts'
import { timeText } from '../core/times.ts'
import { changeCredits, ownedBy } from '../money/money.ts'
import { extendMembership } from '../users/users.ts'

const day = 86_400_000
const dateOf = (time: string) => time.slice(0, 10)
/**
 * A bare date is parsed as midnight UTC and written back in UTC, so the local time zone can't
 * shift the day. One day before `2026-03-01` is `2026-02-28`.
 */
const dateBefore = (date: string, days: number) =>
  new Date(Date.parse(date) - days * day).toISOString().slice(0, 10)

function statusOf({ store, user }: Call) {
  const { streak, last, earlier = [] } = store.signIns[user.id] ?? { streak: 0, last: '' }
  // A streak of 3 that ends on the 10th gives the 10th, 9th and 8th. Without a `last` date the
  // length is 0, since calculating with an empty date would throw.
  const streakDates = Array.from({ length: last ? streak : 0 }, (_, days) => dateBefore(dateOf(last), days))
  const today = dateOf(timeText())
  const today_signed = dateOf(last) === today
  // A streak that ended yesterday still counts, because the user can continue it today. After a
  // longer gap it is reported as 0.
  const isUnbroken = today_signed || dateOf(last) === dateBefore(today, 1)
  // The set removes dates that occur both in the streak and in `earlier`.
  return {
    today_signed,
    continuous_days: isUnbroken ? streak : 0,
    dates: [...new Set([...streakDates, ...earlier])].sort(),
  }
}

/** Actions of `index.php` for the daily sign-in and the daily tasks. */
export const dailyAnswers: Endpoint = {
  get_sign_in_config: ({ store }) =>
    ok(
      Object.entries(store.signInRewards).map(([config_key, config_value]) => ({ config_key, config_value })),
    ),

  get_sign_in_status: (call) => {
    const { dates, ...status } = statusOf(call)
    return ok({ ...status, total_days: dates.length })
  },

  get_month_sign_in_records: (call) => {
    // Padding and the final hyphen make the prefix match the stored dates: month 3 of 2026 becomes
    // `2026-03-`.
    const month = `${call.query.year}-${call.query.month.padStart(2, '0')}-`
    return ok({ records: statusOf(call).dates.filter((date) => date.startsWith(month)) })
  },

  do_sign_in: (call) => {
    const { store, user } = call
    const { today_signed, continuous_days: before, dates } = statusOf(call)
    if (today_signed) throw new Refusal('今天已经签到过了')
    const continuous_days = before + 1
    // Storing all dates so far keeps the days of a broken streak, which can't be derived once
    // `streak` restarts at 1. Today follows from `last`.
    store.signIns[user.id] = { streak: continuous_days, last: timeText(), earlier: dates }
    const { daily_words, continuous_7_days_vip, continuous_30_days_vip } = store.signInRewards
    const reward_words = Number(daily_words)
    // The first bonus is paid on each seventh day, the second on day 30 alone. With the seeded
    // values, day 28 brings 3 days and day 30 brings 15.
    const reward_vip_days =
      (continuous_days % 7 ? 0 : Number(continuous_7_days_vip)) +
      (continuous_days === 30 ? Number(continuous_30_days_vip) : 0)
    changeCredits(store, user, reward_words, '每日签到')
    extendMembership(user, reward_vip_days)
    return ok({ reward_words, reward_vip_days, continuous_days }, '签到成功')
  },

  get_daily_tasks: ({ store, user }) => ok({ tasks: ownedBy(store.dailyTasks, user).reverse() }),

  claim_task_reward: ({ store, user, body }) => {
    const task = store.dailyTasks[String(body.task_id)]
    // A task of another user gets the same answer as one that doesn't exist.
    if (task?.user_id !== user.id) throw new Refusal('任务不存在', 404)
    if (!task.is_completed) throw new Refusal('任务尚未完成')
    if (task.is_reward_claimed) throw new Refusal('奖励已领取')
    task.is_reward_claimed = 1
    changeCredits(store, user, Number(task.reward_words), '每日任务')
    return ok({ reward_words: task.reward_words }, '领取成功')
  },

  share_article: ({ store, user, body }) => {
    if (!store.articles[String(body.article_id)]) throw new Refusal('文章不存在', 404)
    return ok({ share_url: `/#/article/${body.article_id}?share=${user.invite_code}` })
  },
}
