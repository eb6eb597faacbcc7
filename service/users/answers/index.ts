/*
 * Answers the account requests: login and registration, passwords, phone and name changes,
 * statistics and notifications. Requests that need a text message code work in two steps that meet
 * in store.sentCodes: sendCode marks the phone, and checkCode later demands that mark along with
 * the right code. Login and registration both reply with a token and the user's data. Handlers
 * throw a Refusal before they change anything, so a refused request leaves the account as it was.
 */
import {
  ok,
  withoutLogin,
  pageOf,
  Refusal,
  type Call,
  type Endpoint,
  type OpenCall,
  type Store,
} from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import { makeToken } from '../../core/tokens.ts'
import { countWords } from '../../core/words.ts'
import { dailyAnswers } from '../../daily/answers.ts'
import { changeCredits } from '../../money/money.ts'
import { inviteReward, rewardInviter } from '../invitations.ts'
import type { UserRow } from '../rows.ts'
import { newUser } from '../users.ts'

const phonePattern = /^1[3-9]\d{9}$/
const nameChangePrice = 20_000

export const index: Endpoint = {
  ...dailyAnswers,

  login: withoutLogin(({ store, body }) => {
    const name = String(body.username ?? '')
    // One field takes either the phone or the username. An unknown name and a wrong password get
    // the same refusal, so the reply does not tell which it was.
    const user = rowsOf(store.users).find((user) => user.phone === name || user.username === name)
    if (!user || user.password !== body.password) throw new Refusal('用户名或密码错误')
    return ok({ token: makeToken(user), user: userReply(user) }, '登录成功')
  }),

  send_sms_code: withoutLogin((call) => {
    const isTaken = Boolean(userOfPhone(call.store, call.body.phone))
    // Only a code for a login may go to a registered phone; for other types a known number is
    // refused.
    if (call.body.type !== 'login' && isTaken) throw new Refusal('该手机号已被注册')
    return sendCode(call)
  }),

  register_with_sms: withoutLogin((call) => {
    const { store, body } = call
    if (userOfPhone(store, body.phone)) throw new Refusal('该手机号已被注册')
    checkCode(call, body.sms_code)
    const password = String(body.password ?? '')
    // A missing password has become an empty text and fails the length check.
    if (password.length < 8 || !/\d/.test(password) || !/[a-z]/i.test(password))
      throw new Refusal('密码长度不低于8位，且须包含数字和字母')
    const inviter = rowsOf(store.users).find((user) => user.invite_code === body.invite_code)
    // Checked before the row is added, so a wrong invite code leaves no account behind. Without a
    // code, registration goes on and nobody is rewarded.
    if (body.invite_code && !inviter) throw new Refusal('邀请码不存在')
    const user = addRow(store.users, newUserWithReward(store, body.phone, password))
    if (inviter) rewardInviter(store, inviter, user)
    return ok({ token: makeToken(user), user: userReply(user) }, '注册成功')
  }),

  send_reset_code: withoutLogin((call) => {
    if (!userOfPhone(call.store, call.body.phone)) throw new Refusal('该手机号尚未注册')
    return sendCode(call)
  }),

  verify_reset_code: withoutLogin((call) => {
    // The mark for the sent code stays, because reset_password checks the same code again.
    checkCode(call, call.body.code)
    return ok()
  }),

  reset_password: withoutLogin((call) => {
    const { store, body } = call
    checkCode(call, body.code)
    const user = userOfPhone(store, body.phone)
    if (!user) throw new Refusal('该手机号尚未注册')
    if (String(body.new_password ?? '').length < 6) throw new Refusal('密码长度不能少于6位')
    user.password = body.new_password
    // Uses up the code, so another reset needs a new one to be sent.
    delete store.sentCodes[body.phone]
    return ok(undefined, '密码重置成功')
  }),

  change_password: ({ user, body }) => {
    if (body.old_password !== user.password) throw new Refusal('原密码不正确')
    if (String(body.new_password ?? '').length < 6) throw new Refusal('密码长度不能少于6位')
    user.password = body.new_password
    return ok(undefined, '密码修改成功')
  },

  bind_phone: (call) => {
    const { store, body, user } = call
    const owner = userOfPhone(store, body.phone)
    // Binding one's own current number again is allowed; only another account's number is refused.
    if (owner && owner !== user) throw new Refusal('该手机号已绑定其他账号')
    checkCode(call, body.sms_code)
    user.phone = body.phone
    return ok(undefined, '绑定成功')
  },

  // Needs no valid login, so that users whose login has expired can log out as well.
  logout: withoutLogin(({ store, token }) => {
    if (token) store.endedTokens[token] = true
    return ok()
  }),

  get_user_info: ({ user }) => ok(userReply(user)),

  get_username_change_status: ({ user }) =>
    ok({ isFirstChange: user.name_changes === 0, currentWords: user.word_count }),

  update_username: ({ store, user, body }) => {
    const name = String(body.new_username ?? '').trim()
    if (name.length < 2 || name.length > 12) throw new Refusal('用户名长度为2-12位')
    // The user's own row is left out, so keeping the present name does not count as a clash.
    if (rowsOf(store.users).some((other) => other.username === name && other !== user))
      throw new Refusal('该用户名已被使用')
    // The first change is free, and later ones cost 20,000 credits. With 12,000 left, the refusal
    // carries need_buy. The name checks come first, so an invalid or taken name costs nothing.
    if (user.name_changes > 0) {
      if (user.word_count < nameChangePrice)
        throw new Refusal('字包不足，修改用户名需要20,000字包', 400, 200, { need_buy: true })
      changeCredits(store, user, -nameChangePrice, '修改用户名')
    }
    user.name_changes++
    user.username = name
    return ok(undefined, '用户名修改成功')
  },

  get_user_stats: ({ store, user }) => {
    const works = rowsOf(store.novels).filter((novel) => novel.user_id === user.id)
    // Chapters hold no direct test for the user here, so they are found through the user's novels.
    const chapters = rowsOf(store.chapters).filter((chapter) =>
      works.some((novel) => novel.id === chapter.novel_id),
    )
    return ok({
      work_count: works.length,
      chapter_count: chapters.length,
      word_count: countWords([...chapters, ...works].map(({ content }) => content).join('')),
      remain_words: user.word_count,
    })
  },

  get_system_stats: withoutLogin(({ store }) => ok({ total_users: 86_000 + rowsOf(store.users).length })),

  get_notifications: ({ store, user, query }) => {
    // Query values are text, so the stored 0 or 1 is compared as a string. Without the filter,
    // read and unread rows both pass.
    const own = notificationsOf(store, user).filter(
      (row) => query.is_read === undefined || query.is_read === String(row.is_read),
    )
    // The filters have made a new array, so reversing it in place does not disturb the table. It
    // has to happen before paging, so that the first page holds the newest rows.
    return ok(pageOf(own.reverse(), query))
  },

  get_unread_count: ({ store, user }) =>
    ok({ unread_count: notificationsOf(store, user).filter((row) => !row.is_read).length }),

  mark_notification_read: ({ store, user, body }) => {
    const row = store.notifications[body.notification_id]
    // A missing row gives undefined here, so an unknown id and another user's notification get the
    // same 404.
    if (row?.user_id !== user.id) throw new Refusal('消息不存在', 404)
    row.is_read = 1
    return ok()
  },

  mark_all_notifications_read: ({ store, user }) => {
    for (const row of notificationsOf(store, user)) row.is_read = 1
    return ok()
  },

  new_user_reward: withoutLogin(({ store }) => ok(store.newUserReward)),
  invite_reward_config: withoutLogin(() => ok(inviteReward)),
  record_share_visit: withoutLogin(() => ok()),

  get_privacy_policy: withoutLogin(({ origin }) =>
    ok({ user_agreement: `${origin}/yonghu.html`, privacy_policy: `${origin}/yinsi.html` }),
  ),
}

/** The user's own data in replies, without the password. */
const userReply = (user: UserRow) => ({ ...user, password: undefined, name_changes: undefined })

/**
 * Creates a user with the reward for new users: days of membership, credits, or both. If no reward is offered, the
 * user gets five minutes of membership and 10,000 credits.
 */
function newUserWithReward(store: Store, phone: string, password: string) {
  const reward = store.newUserReward
  const isOffered = reward.enabled === 1
  // Membership is counted in days, so five minutes are 5 / 24 / 60. Reward settings that are not
  // numbers count as 0, which means no membership and an empty expiry time.
  const days = isOffered ? Number(reward.vip_days) || 0 : 5 / 24 / 60
  return newUser(`用户_${phone}`, phone, password, {
    is_vip: days > 0 ? 1 : 0,
    vip_expire_time: days > 0 ? daysAgo(-days) : '',
    word_count: isOffered ? Number(reward.word_count) || 0 : 10_000,
  })
}

/**
 * The comparison is strict, so a phone sent as a number finds nobody.
 */
const userOfPhone = (store: Store, phone: string) => rowsOf(store.users).find((user) => user.phone === phone)

const notificationsOf = (store: Store, user: UserRow) =>
  rowsOf(store.notifications).filter((row) => row.user_id === user.id)

function sendCode({ store, body }: OpenCall | Call) {
  if (!phonePattern.test(body.phone)) throw new Refusal('手机号格式不正确')
  // Only the fact that a code was sent is stored, by phone; the code itself is the same for all
  // phones.
  store.sentCodes[body.phone] = true
  return ok(undefined, '验证码已发送')
}

function checkCode({ store, body }: OpenCall | Call, code: unknown) {
  // The right code alone is not enough: one must have been sent to this very phone. The code may
  // arrive as a number or as text.
  if (!store.sentCodes[body.phone] || String(code) !== store.smsCode) throw new Refusal('验证码错误或已过期')
}
