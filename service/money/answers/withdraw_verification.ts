import { ok, Refusal, type Endpoint } from '../../core/call.ts'
import { checkedWithdrawal, minimumAmount } from '../withdrawals.ts'

export const withdrawVerification: Endpoint = {
  policy: () => ok({ minimum_amount: minimumAmount }),

  precheck: (call) => ok({ requires_verification: !checkedWithdrawal(call).card.is_verified }),

  verify: (call) => {
    const { card } = checkedWithdrawal(call)
    if (String(call.body.id_card).toUpperCase() !== call.store.idCard)
      throw new Refusal('身份证号与银行卡持卡人不一致')
    card.is_verified = true
    return ok(undefined, '核验通过')
  },
}
