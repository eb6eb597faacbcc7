/*
 * Answers the requests of the creator center: level and experience, achievements, rewards,
 * histories and payouts. The handlers read and change the creator's record through the helpers of
 * `creators.ts`, and the histories come from one shared table. Handlers that change something make
 * their own checks first and throw a `Refusal`, so a request refused there leaves the balances as
 * they were.
 */
import { ok, pageOf, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { ownedBy } from '../../money/money.ts'
import { yuan } from '../../money/yuan.ts'
import { signed, signingOf } from '../../signing/signings.ts'
import { achievementsOf } from '../achievements.ts'
import { addExperience, changePoints, creatorOf, grantRewards, levelOf, addHistory } from '../creators.ts'
import type { HistoryKind } from '../rows.ts'

/**
 * The smallest payout in yuan. The app gets it as `min_withdraw`, and `withdraw_apply` enforces
 * it.
 */
const minimumPayout = 100
const isSigned = (call: Call) => signingOf(call).local_status === signed

function overviewOf(call: Call) {
  // The amounts are taken out of `creator` so that the spread below does not send them raw. They
  // are sent under other names, formatted by `yuan`.
  const { exp, points, income, frozen, earned, pending, ...creator } = creatorOf(call)
  const { level, level_name, min_exp } = levelOf(call)
  // Levels count from 1 and the list from 0, so the index `level` leads to the next level. At the
  // highest level this is undefined, and the fields below report 0, an empty name and
  // `exp_is_max`.
  const next = call.store.creatorLevels[level]
  return {
    ...creator,
    username: call.user.username,
    avatar: call.user.avatar,
    level,
    level_name,
    exp,
    exp_progress: exp - min_exp,
    exp_progress_need: next ? next.min_exp - min_exp : 0,
    exp_is_max: next ? 0 : 1,
    next_level: next?.level ?? 0,
    next_level_name: next?.level_name ?? '',
    points,
    is_signed: isSigned(call),
    creator_income: yuan(income),
    creator_income_frozen: yuan(frozen),
    creator_income_total: yuan(earned),
    withdraw_pending: yuan(pending),
    min_withdraw: minimumPayout,
  }
}

/**
 * Makes the handler for one kind of history, since all kinds are rows of the same table.
 */
const historyOf = (kind: HistoryKind) => (call: Call) => {
  const rows = ownedBy(call.store.creatorHistories, call.user).filter((row) => row.kind === kind)
  return ok({ list: pageOf(rows, call.query).list })
}

/**
 * Only text for the app. Changing a number here does not change what is awarded.
 */
const guide = {
  exp: [
    { label: '发布章节', exp: 20 },
    { label: '发布角色', exp: 30 },
    { label: '发布故事', exp: 40 },
    { label: '发布漫画', exp: 50 },
  ],
  points: [
    { label: '他人使用你的角色', text: '每次 +3 积分' },
    { label: '达成成就', text: '按成就发放' },
  ],
  income: [{ label: '漫画章节被解锁', text: '按解锁金额结算' }],
  notes: ['经验只增不减，等级不会下降。', '积分可在积分商城兑换好礼，也可以换成经验。'],
}

export const creatorCenter: Endpoint = {
  check_env: ({ store }) => {
    const { tables, columns } = store.creatorGaps
    return ok({
      ok: !tables.length && !columns.length,
      missing_tables: tables,
      missing_users_columns: columns,
    })
  },

  get_overview: (call) => ok({ overview: overviewOf(call) }),

  get_level_config_list: ({ store, user }) => {
    // Claims are stored as level and reward key, such as `3_points`, because different levels can
    // use the same key. `claim_level_reward` must build them in the same way.
    const claimed = store.claimedLevelRewards[user.id] ?? []
    const levels = store.creatorLevels.map((row) => ({
      ...row,
      claimed_keys: row.rewards
        .map(({ key }) => key)
        .filter((key) => claimed.includes(`${row.level}_${key}`)),
    }))
    return ok({ levels })
  },

  get_achievement_list: (call) => ok({ achievements: achievementsOf(call) }),

  claim_level_reward: (call) => {
    const { store, user, body } = call
    const row = store.creatorLevels.find(({ level }) => level === Number(body.level))
    const reward = row?.rewards.find(({ key }) => key === body.reward_key)
    if (!row || !reward) throw new Refusal('奖励不存在')
    if (row.level > levelOf(call).level) throw new Refusal('等级尚未达成')
    // Stores the new list at once, so that the `push` below is kept for a user without earlier
    // claims.
    const claimed = (store.claimedLevelRewards[user.id] ??= [])
    const key = `${row.level}_${reward.key}`
    if (claimed.includes(key)) throw new Refusal('奖励已领取')
    claimed.push(key)
    grantRewards(call, [reward], '等级奖励', `Lv.${row.level} ${row.level_name}`)
    return ok(undefined, '领取成功')
  },

  claim_achievement_reward: (call) => {
    const row = call.store.achievements[String(call.body.achievement_id)]
    if (row?.user_id !== call.user.id) throw new Refusal('成就不存在')
    // Status 0 is not reached, 1 can be claimed and 2 is claimed. The progress is not computed
    // here but in `achievementsOf`, when the app asks for the list.
    if (row.status !== 1) throw new Refusal(row.status ? '奖励已领取' : '成就尚未达成')
    row.status = 2
    grantRewards(call, row.rewards ?? [], '成就奖励', row.name)
    return ok(undefined, '领取成功')
  },

  get_growth_guide: () => ok({ guide }),
  get_level_logs: historyOf('level'),
  get_exp_logs: historyOf('exp'),
  get_points_logs: historyOf('points'),
  get_income_logs: historyOf('income'),
  get_withdraw_records: historyOf('withdraw'),

  exchange_points_to_exp: (call) => {
    const points = Number(call.body.points)
    // A negative number would add points instead of taking them.
    if (!Number.isInteger(points) || points <= 0) throw new Refusal('请输入要兑换的积分')
    // The points are taken first, so that no experience is added if this throws.
    changePoints(call, -points, '积分兑换经验')
    return ok(addExperience(call, points, '积分兑换'), '兑换成功')
  },

  withdraw_apply: (call) => {
    const creator = creatorOf(call)
    const amount = Number(call.body.amount)
    if (!isSigned(call)) throw new Refusal('签约作者才可以提现')
    if (creator.realname_status !== 2) throw new Refusal('请先完成实名核验')
    if (!creator.bank_card_last4) throw new Refusal('请先绑定收款银行卡')
    // Written as a negation so that an amount that is not a number is refused as well.
    if (!(amount >= minimumPayout)) throw new Refusal(`最低提现 ${minimumPayout} 元`)
    if (amount > creator.income) throw new Refusal('可提现稿费不足')
    // The money moves from `income` to `pending`, and their sum stays the same: a payout of 120
    // from an income of 500 leaves 380 and adds 120 to `pending`.
    creator.income -= amount
    creator.pending += amount
    addHistory(call, 'withdraw', { amount: yuan(amount), status_text: '审核中' })
    return ok(undefined, '申请已提交')
  },
}
