import { tableOf } from '../../core/rows.ts'
import { daysAgo, hoursAgo } from '../../core/times.ts'
import type { BankCardRow, ChirpBalance, ChirpRow, PurchaseRow, WithdrawalRow, WordLogRow } from '../rows.ts'
import { yuan } from '../yuan.ts'

/**
 * Creates the rows of a history. `rowAt(0)` returns the latest row, which gets the highest id. The result begins with
 * the oldest row.
 */
const history = <Row extends { id: number }>(count: number, rowAt: (index: number) => Omit<Row, 'id'>) =>
  tableOf(
    Array.from({ length: count }, (_, index) => ({ ...rowAt(index), id: count - index }) as Row).reverse(),
  )

export const seedBankCards = () =>
  tableOf<BankCardRow>([
    {
      id: 1,
      user_id: 1,
      bank_name: '中国工商银行',
      card_number: '6222 **** **** 0187',
      card_holder: '沈听澜',
      is_default: 1,
      is_verified: false,
    },
    {
      id: 2,
      user_id: 1,
      bank_name: '招商银行',
      card_number: '6214 **** **** 5520',
      card_holder: '沈听澜',
      is_default: 0,
      is_verified: true,
    },
  ])

const withdrawalStates = ['审核中', '打款中', '已到账', '已驳回']

export const seedWithdrawals = () =>
  history<WithdrawalRow>(26, (index) => {
    const status = index < 2 ? index : index % 9 === 4 ? 3 : 2
    return {
      user_id: 1,
      amount: yuan(20 + ((index * 37) % 180)),
      status,
      status_text: withdrawalStates[status],
      bank_name: index % 3 ? '中国工商银行' : '招商银行',
      card_number: index % 3 ? '6222 **** **** 0187' : '6214 **** **** 5520',
      withdraw_no: `TX${String(20260000 + 8123 - index * 211)}${String(7000 + index * 13)}`,
      remark: status === 3 ? '持卡人姓名与账户实名不一致，金额已退回余额' : '',
      created_at: daysAgo(index * 13 + 0.3),
    }
  })

const goods: [name: string, price: number][] = [
  ['创作月卡', 30],
  ['字包 20万字', 28],
  ['创作季卡', 78],
  ['600 啾币', 6],
  ['会员月卡', 18],
]

export const purchaseAt = (index: number, user_id = 1): Omit<PurchaseRow, 'id'> => {
  const [package_name, price] = goods[index % goods.length]
  const discount = index % 5 === 0 ? price * 0.2 : 0
  const status = index === 1 ? 0 : index % 11 === 7 ? 2 : 1
  return {
    user_id,
    package_name,
    package_display_name: package_name,
    amount: yuan(price - discount),
    original_amount: yuan(price),
    discount_amount: yuan(discount),
    coupon_id: discount ? 900 + index : 0,
    coupon_title: discount ? '新用户8折券' : '',
    order_no: `QM${String(20260000 + 9021 - index * 97)}${String(3000 + index * 17)}`,
    status,
    pay_time: status === 1 ? daysAgo(index * 6 + 0.1) : '',
    created_at: daysAgo(index * 6 + 0.1),
  }
}

export const seedPurchases = () => history<PurchaseRow>(64, (index) => purchaseAt(index))

const expenses: [name: string, credits: number, remark?: string][] = [
  ['生成章节正文', 550, '《长夜渡》第42章'],
  ['AI续写', 320],
  ['纠错', 46],
  ['AI审稿', 500, '《长夜渡》第41章'],
  ['生成章节大纲', 500],
  ['AI绘制封面', 10_000, '《南墙以南》'],
  ['推荐线路', 500],
]

export const wordLogAt = (index: number, balance_after: number, user_id = 1): Omit<WordLogRow, 'id'> => {
  const [name, credits, remark = ''] = expenses[index % expenses.length]
  // The latest entry is created first. An expense means that the balance was higher before, so the balance rises from
  // entry to entry. Above 205,000 credits, a purchase is inserted: before it, the balance was lower.
  const isBought = balance_after > 205_000
  const delta = isBought ? 200_000 : -credits
  return {
    user_id,
    consume_name: isBought ? '购买字包' : name,
    created_at: hoursAgo(index * 19 + 1),
    delta,
    balance_before: balance_after - delta,
    balance_after,
    remark: isBought ? '字包 20万字' : remark,
  }
}

/**
 * Creates the history of credits for users 1 and 2. The balance after the latest entry is the user's current balance.
 */
export function seedWordLogs() {
  let balance = 186_500
  const firstUserRows = history<WordLogRow>(194, (index) => {
    const entry = wordLogAt(index, balance)
    balance = Number(entry.balance_before)
    return entry
  })
  let secondUserBalance = 12_000
  const secondUserRows = Array.from({ length: 4 }, (_, index) => {
    const entry = wordLogAt(index, secondUserBalance, 2)
    secondUserBalance = Number(entry.balance_before)
    return { ...entry, id: 198 - index }
  })
  return { ...firstUserRows, ...tableOf(secondUserRows) }
}

export const seedChirpBalances = (): Record<string, ChirpBalance> => ({
  1: { available: 860, frozen: 120 },
  2: { available: 0, frozen: 0 },
})

const chirpChanges: Partial<ChirpRow>[] = [
  { description: '发布悬赏「雨夜渡口怎么写」，悬赏金冻结', available_delta: -60, frozen_delta: 60 },
  {
    description: '稿件《听雨十年》收到礼物「灯火」',
    available_delta: 85,
    gross: 100,
    fee: 15,
    fee_bps: 1500,
  },
  { description: '送出礼物「一盏茶」', available_delta: -20 },
  { description: '充值 600 啾币', available_delta: 600 },
  { description: '悬赏「第十二章卡住了」采纳回答，支付悬赏金', available_delta: 0, frozen_delta: -40 },
  {
    description: '回答被采纳，获得悬赏金',
    available_delta: 39,
    gross: 40,
    fee: 1,
    fee_bps: 250,
  },
  { description: '购买漫画妆造', available_delta: -690 },
  { description: '悬赏到期，悬赏金退回', available_delta: 50, frozen_delta: -50 },
]

export function seedChirpLedger() {
  let { available } = seedChirpBalances()[1]
  return history<ChirpRow>(52, (index) => {
    const change = chirpChanges[index % chirpChanges.length]
    const available_after = available
    available -= Number(change.available_delta)
    return {
      frozen_delta: 0,
      ...change,
      user_id: 1,
      available_after,
      created_at: hoursAgo(index * 31 + 3),
    }
  })
}
