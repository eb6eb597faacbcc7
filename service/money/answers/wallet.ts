import { ok, pageOf, Refusal, required, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { addRow, type Table } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { ownedBy } from '../money.ts'
import { checkedWithdrawal } from '../withdrawals.ts'
import { yuan } from '../yuan.ts'

const listOf =
  <Row extends { id: number; user_id: number }>(tableIn: (store: Store) => Table<Row>) =>
  ({ store, user, query }: Call) => {
    const { list, total } = pageOf(ownedBy(tableIn(store), user), query, 10)
    return ok({ list, total })
  }

export const wallet: Endpoint = {
  bank_cards: ({ store, user }) =>
    ok(
      ownedBy(store.bankCards, user)
        .reverse()
        .map((card) => ({ ...card, is_verified: undefined })),
    ),

  bind_bank_card: ({ store, user, body }) => {
    const number = required(body.card_number, '请输入银行卡号').replace(/\s/g, '')
    if (!/^\d{16,19}$/.test(number)) throw new Refusal('银行卡号格式不正确')
    if (!/^1[3-9]\d{9}$/.test(body.phone)) throw new Refusal('手机号格式不正确')
    const card_number = `${number.slice(0, 4)} **** **** ${number.slice(-4)}`
    const own = ownedBy(store.bankCards, user)
    if (own.some((card) => card.card_number === card_number)) throw new Refusal('该银行卡已绑定')
    addRow(store.bankCards, {
      user_id: user.id,
      bank_name: required(body.bank_name, '请输入银行名称'),
      card_number,
      card_holder: required(body.card_holder, '请输入持卡人姓名'),
      is_default: own.length ? 0 : 1,
      is_verified: false,
    })
    return ok(undefined, '绑定成功')
  },

  create_withdrawal: (call) => {
    const { store, user } = call
    const { amount, card } = checkedWithdrawal(call)
    if (!card.is_verified) throw new Refusal('请先完成身份核验')
    user.balance = yuan(Number(user.balance) - amount)
    const { id } = addRow(store.withdrawals, {
      user_id: user.id,
      amount: yuan(amount),
      status: 0,
      status_text: '审核中',
      bank_name: card.bank_name,
      card_number: card.card_number,
      remark: '',
      created_at: timeText(),
    })
    store.withdrawals[id].withdraw_no = `TX${timeText().replace(/\D/g, '')}${id}`
    return ok(undefined, '提现申请已提交，请等待审核')
  },

  withdrawals: listOf((store) => store.withdrawals),
  purchase_records: listOf((store) => store.purchases),
  word_logs: listOf((store) => store.wordLogs),
}
