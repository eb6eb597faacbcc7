import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { daysAgo, timeText } from '../../core/times.ts'
import { extendMembership } from '../../users/users.ts'
import { changeCredits } from '../money.ts'

const dailyCredits = [100, 200, 300, 400, 500, 600, 1000]
const dayOf = (time: string) => time.slice(0, 10)

function statusOf({ store, user }: Call) {
  const { streak, last } = store.checkIns[user.id] ?? { streak: 0, last: '' }
  const isSignedToday = dayOf(last) === dayOf(timeText())
  const continuous_days = isSignedToday || dayOf(last) === dayOf(daysAgo(1)) ? streak : 0
  /** On how many days of the current seven-day round the user has signed in. After seven days a new round begins. */
  const daysThisWeek =
    continuous_days && !isSignedToday ? continuous_days % 7 : ((continuous_days - 1 + 7) % 7) + 1
  const signedDays = continuous_days ? daysThisWeek : 0
  return {
    today_signed: isSignedToday,
    continuous_days,
    current_day: isSignedToday ? signedDays : signedDays + 1,
    days: dailyCredits.map((reward_words, index) => ({
      day_index: index + 1,
      signed: index < signedDays,
      reward_words,
      reward_vip_days: index === 6 ? 1 : 0,
    })),
  }
}

export const signIn7Day: Endpoint = {
  get_status: (call) => ok(statusOf(call)),

  do_sign_in: (call) => {
    const { store, user } = call
    const { today_signed, continuous_days, current_day, days } = statusOf(call)
    if (today_signed) throw new Refusal('今天已经签到过了')
    store.checkIns[user.id] = { streak: continuous_days + 1, last: timeText() }
    const { reward_words, reward_vip_days } = days[current_day - 1]
    changeCredits(store, user, reward_words, '每日签到')
    extendMembership(user, reward_vip_days)
    return ok(statusOf(call))
  },
}
