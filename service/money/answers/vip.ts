import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { extendMembership } from '../../users/users.ts'
import { changeChirps, changeCredits } from '../money.ts'
import type { RedeemCode } from '../rows.ts'
import { membershipAgreement } from '../seed/packages.ts'

/** Gives the user what a redeem code is worth, and returns the message about it. */
const redeemActions: Record<RedeemCode['type'], (call: Call, amount: number) => string> = {
  vip: ({ user }, days) => {
    extendMembership(user, days)
    return `已增加${days}天会员`
  },
  word: ({ store, user }, credits) => {
    changeCredits(store, user, credits, '兑换码')
    return `已增加${credits}字包`
  },
  chirp: ({ store, user }, coins) => {
    changeChirps(store, user, '兑换码', { available: coins })
    return `兑换成功，已到账 ${coins} 啾币`
  },
}

export const vip: Endpoint = {
  packages: ({ store }) => ok(store.packages.vip),
  word_packages: ({ store }) => ok(store.packages.word),
  combined_packages: ({ store }) => ok(store.packages.combined),
  agreement: () => ok({ content: membershipAgreement }),

  redeem_cdk: (call) => {
    const code = call.store.redeemCodes[String(call.body.cdk).toUpperCase()]
    if (!code) throw new Refusal('兑换码不存在')
    if (code.used) throw new Refusal('兑换码已被使用')
    code.used = true
    return ok({ type: code.type }, redeemActions[code.type](call, code.amount))
  },
}
