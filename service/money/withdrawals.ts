import { Refusal, type Call } from '../core/call.ts'

export const minimumAmount = 10

/**
 * Returns the amount and the bank card of a requested withdrawal. Refuses a withdrawal that is not possible, and
 * tells the user why.
 */
export function checkedWithdrawal({ store, user, body }: Call) {
  const text = String(body.amount ?? '').trim()
  const amount = Number(text)
  if (!text) throw new Refusal('请输入提现金额')
  if (!/^\d+(\.\d{1,2})?$/.test(text)) throw new Refusal('提现金额格式不正确')
  if (amount < minimumAmount) throw new Refusal(`单笔提现金额不能低于${minimumAmount}元`)
  const card = store.bankCards[String(body.bank_card_id)]
  if (card?.user_id !== user.id) throw new Refusal('请选择银行卡')
  if (amount > Number(user.balance)) throw new Refusal('可提现余额不足')
  return { amount, card }
}
