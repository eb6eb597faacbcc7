import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { GoodsType } from '@/api/records/order'
import { api } from '@/api'
import { openAlipay } from '@/platform/cashier'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { openSystemBrowser } from '@/platform/system'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { useOrder } from './useOrder'

vi.mock('@/api', () => {
  const names = ['createPayment', 'queryPaymentStatus', 'createChirpPayment', 'resumeChirpPayment']
  return {
    api: Object.fromEntries([...names, 'queryChirpPaymentStatus'].map((name) => [name, vi.fn()])),
  }
})
const phone = vi.hoisted(() => ({ canPayInApp: true, openAlipay: vi.fn() }))
vi.mock('@/platform/cashier', () => phone)
vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ navigateTo: vi.fn() }))
vi.mock('@/platform/system', () => ({ openSystemBrowser: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showAlert: vi.fn(), showConfirm: vi.fn() }))

const calls = vi.mocked(api) as unknown as Record<string, ReturnType<typeof vi.fn>>
const cashier = vi.mocked(openAlipay)
const ok = (data: object) => ({ code: 200, data })
const order_no = `CC${'0a'.repeat(15)}`

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  localStorage.clear()
  phone.canPayInApp = true
  calls.createPayment.mockResolvedValue(ok({ order_no: 'QM1', pay_info: 'a=1', final_amount: 24 }))
  calls.createChirpPayment.mockResolvedValue(ok({ order_no, pay_info: 'a=1&amp;b_c=x&amp;&amp;y' }))
  calls.queryPaymentStatus.mockResolvedValue(ok({ status: 0 }))
  calls.queryChirpPaymentStatus.mockResolvedValue(ok({ status: 'pending' }))
  calls.resumeChirpPayment.mockResolvedValue(ok({ order_no, status: 'pending' }))
  cashier.mockResolvedValue({ paid: false, status: '6001', message: '' })
})
afterEach(() => void vi.useRealTimers())

function open(type: GoodsType) {
  const events = { coinOrderCreated: vi.fn(), success: vi.fn(), refused: vi.fn(), close: vi.fn() }
  const page = effectScope()
  const order = page.run(() => useOrder(events))!
  order.open({ goods: { id: 1, name: '创作月卡', price: 30, coins: 60 }, type })
  return { order, events, page }
}
const lastToast = () => vi.mocked(showToast).mock.lastCall?.[0]
const lastAlert = () => vi.mocked(showAlert).mock.lastCall?.[0]
const waitForLastPoll = () => vi.advanceTimersByTimeAsync(63_000)

it.each([
  [
    'cancels in Alipay, the order can still be paid',
    '6001',
    '',
    '已取消支付，可继续使用当前订单',
    false,
    false,
  ],
  [
    'Alipay reports with a text instead of a status code that the user has cancelled, the order can still be paid',
    '',
    'User CANCELLED',
    '已取消支付，可继续使用当前订单',
    false,
    false,
  ],
  [
    'Alipay has no network connection, the user can pay on a web page instead',
    '6002',
    '',
    '支付宝网络连接失败，可从网页收银台继续支付',
    false,
    true,
  ],
  [
    'Alipay reports an error with a text instead of a status code, the user can pay on a web page instead',
    '',
    'code 4000',
    '支付宝未能处理本次支付，可从网页收银台继续当前订单',
    false,
    true,
  ],
  [
    'Alipay reports the error code 62004, the user can pay on a web page instead',
    '62004',
    '',
    '支付宝未能处理本次支付，可从网页收银台继续当前订单',
    false,
    true,
  ],
  [
    'Alipay is still processing the payment, the app waits until the service confirms it',
    '8000',
    '',
    '支付宝正在确认支付结果',
    true,
    false,
  ],
  [
    'Alipay does not know whether the payment has succeeded, the app waits for the service, even if Alipay adds the text 已取消',
    '6004',
    '已取消',
    '支付宝正在确认支付结果',
    true,
    false,
  ],
])('if the user buys 啾币 and %s', async (_, status, message, text, confirming, offersWeb) => {
  cashier.mockResolvedValue({ paid: false, status, message })
  const { order, events } = open('chirp')
  await order.pay(0, 24)
  expect(cashier).toHaveBeenCalledWith('a=1&b_c=x&amp;&amp;y')
  expect(events.coinOrderCreated).toHaveBeenCalledWith(order_no)
  expect(order.message.value).toBe(text)
  expect(order.awaitingResult.value).toBe(confirming)
  expect(order.offersWebCashier.value).toBe(offersWeb)
  await waitForLastPoll()
  expect(order.isOpen.value).toBe(!confirming)
  expect(lastAlert()).toBe(confirming ? '订单已提交，稍后可在啾币充值页查询到账' : undefined)
})

it.each([
  ['cancels in Alipay, a toast says 已取消支付', '6001', '已取消支付', false],
  ['Alipay reports an error, a toast says 支付失败，请重试', '4000', '支付失败，请重试', false],
  ['Alipay has no network connection, a toast says 支付失败，请重试', '6002', '支付失败，请重试', false],
  [
    'Alipay reports a repeated request, no toast appears, and the app waits for the service to confirm the payment',
    '5000',
    undefined,
    true,
  ],
  [
    'Alipay reports success but has not received the money yet, no toast appears, and the app waits for the service to confirm the payment',
    '9000',
    undefined,
    true,
  ],
])('if the user buys a membership and %s', async (_, status, toast, confirming) => {
  cashier.mockResolvedValue({ paid: false, status, message: '' })
  const { order } = open('vip')
  await order.pay(7, 24)
  expect(calls.createPayment.mock.lastCall![0]).toMatchObject({ package_id: 1, type: 'vip', coupon_id: 7 })
  expect(lastToast()).toBe(toast)
  expect(order.awaitingResult.value).toBe(confirming)
  await waitForLastPoll()
  expect(order.isOpen.value).toBe(!confirming)
  expect(lastAlert()).toBe(confirming ? '订单已提交，稍后可在购买记录中查看' : undefined)
})

it('a membership counts as paid when Alipay says so, 啾币 only when the service confirms the payment', async () => {
  cashier.mockResolvedValue({ paid: true, status: '9000', message: '' })
  const member = open('vip')
  await member.order.pay(0, 24)
  expect(lastToast()).toEqual({ title: '支付成功', icon: 'success' })
  expect(member.events.success).toHaveBeenCalledExactlyOnceWith()

  const { order, events } = open('chirp')
  await order.pay(0, 24)
  expect(order.awaitingResult.value).toBe(true)
  calls.queryChirpPaymentStatus.mockResolvedValue(ok({ status: 'paid', coins: 60 }))
  await waitForLastPoll()
  expect(lastAlert()).toBe('已到账 60 啾币')
  expect(events.success).toHaveBeenCalledExactlyOnceWith({ orderNo: order_no })
})

it('a double tap on the pay button creates only one order, and a tap while Alipay is open creates no other', async () => {
  let answer!: (value: any) => void
  cashier.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const { order } = open('word')
  await Promise.all([order.pay(0, 24), order.pay(0, 24)])
  await order.pay(0, 24)
  expect(calls.createPayment).toHaveBeenCalledTimes(1)
  answer({ paid: false, status: '4000', message: '' })
  await vi.advanceTimersByTimeAsync(0)

  // The service says that the order was paid after all, so a further tap creates no second order.
  calls.queryPaymentStatus.mockResolvedValue(ok({ status: '1' }))
  await order.pay(0, 24)
  expect(calls.createPayment).toHaveBeenCalledTimes(1)
  expect(lastAlert()).toBe('支付成功')
})

it.each([
  [
    'a new order is created if the old one does not exist',
    () => Promise.reject({ code: 404, msg: '订单不存在', response: { status: 404 } }),
    2,
  ],
  [
    'no new order is created if the status request for the old one gets the error 500',
    () => Promise.reject({ code: 500, msg: '服务器错误', response: { status: 500 } }),
    1,
  ],
  [
    'no new order is created if the status request for the old one gets the error 401',
    () => Promise.reject({ code: 401, msg: '请先登录', response: { status: 401 } }),
    1,
  ],
  [
    'no new order is created if the status request for the old one gets no reply',
    () => Promise.reject({ message: '', isReplyLost: true }),
    1,
  ],
  [
    'no new order is created if the status request for the old one gets a web page instead of a reply',
    () => Promise.resolve('<html>' as never),
    1,
  ],
])('when the user pays again after a failed payment, %s', async (_, said, created) => {
  cashier.mockResolvedValue({ paid: false, status: '4000', message: '' })
  const { order } = open('vip')
  await order.pay(0, 24)
  calls.queryPaymentStatus.mockImplementation(said)
  await order.pay(0, 24)
  expect(calls.createPayment).toHaveBeenCalledTimes(created)
})

it.each([
  ['a toast says that the payment was cancelled', '6001', '已取消支付', undefined],
  ['an alert says 支付成功 once the service has confirmed the payment', '8000', undefined, '支付成功'],
])(
  'if the user returns from Alipay after a long time, the payment sheet is still open, and %s',
  async (...answer) => {
    const [, status, toast, alert] = answer
    const later = { paid: false, status, message: '' }
    cashier.mockReturnValue(new Promise((resolve) => setTimeout(() => resolve(later), 100_000)))
    const { order } = open('vip')
    void order.pay(0, 24)
    await vi.advanceTimersByTimeAsync(100_000)
    expect(order.isOpen.value).toBe(true)
    expect(lastToast()).toBe(toast)
    calls.queryPaymentStatus.mockResolvedValue(ok({ status: 1 }))
    await waitForLastPoll()
    expect(lastAlert()).toBe(alert)
  },
)

it('a user who closed the payment sheet before the payment was confirmed is warned before paying for the same package again', async () => {
  cashier.mockResolvedValue({ paid: false, status: '8000', message: '' })
  const { order } = open('vip')
  await order.pay(0, 24)
  order.close()
  for (const [answer, created] of [
    [false, 1],
    [true, 2],
  ] as const) {
    vi.mocked(showConfirm).mockResolvedValue(answer)
    order.open({ ...order.item.value })
    await order.pay(0, 24)
    expect(calls.createPayment).toHaveBeenCalledTimes(created)
  }
})

it('for half an hour after an unconfirmed payment, the user is warned before paying again, even after a restart of the app', async () => {
  cashier.mockReturnValue(new Promise(() => {}))
  void open('vip').order.pay(0, 24)
  await vi.advanceTimersByTimeAsync(0)
  for (const [minutes, asked] of [
    [5, 1],
    [30, 1],
  ]) {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    vi.mocked(showConfirm).mockResolvedValue(false)
    await open('vip').order.pay(0, 24)
    expect(showConfirm).toHaveBeenCalledTimes(asked)
  }
})

it('the user is warned about an unconfirmed payment that an earlier version of the app has stored', async () => {
  const sale = { type: 'vip', goods: { id: 1, name: '创作月卡', price: 30 } }
  setStorage('undecided_order:', { sale, order: { order_no: 'QM1' }, isWithAlipay: true, since: Date.now() })
  await open('vip').order.pay(0, 24)
  expect(showConfirm).toHaveBeenCalledOnce()
})

it('when a user buys a package again and the earlier, unconfirmed payment turns out to be successful, the app asks whether to pay a second time', async () => {
  cashier.mockResolvedValue({ paid: false, status: '8000', message: '' })
  const { order, events } = open('word')
  await order.pay(0, 24)
  order.close()
  calls.queryPaymentStatus.mockResolvedValue(ok({ status: 1 }))
  vi.mocked(showConfirm).mockResolvedValue(true)
  order.open({ ...order.item.value })
  await order.pay(0, 24)
  expect(vi.mocked(showConfirm).mock.lastCall![0]).toContain('上一笔订单已支付成功')
  expect(events.success).toHaveBeenCalledTimes(1)
  expect(lastAlert()).toBeUndefined()
  expect(calls.createPayment).toHaveBeenCalledTimes(2)
})

it.each([
  ['another package', 2],
  ['the same package', 1],
])(
  'after an unconfirmed payment, the app asks whether to pay a second time, even if the user has meanwhile cancelled the payment for %s',
  async (_, id) => {
    vi.mocked(showConfirm).mockResolvedValue(true)
    cashier.mockResolvedValueOnce({ paid: false, status: '8000', message: '' })
    const { order } = open('vip')
    const firstItem = order.item.value
    await order.pay(0, 24)
    order.close()
    calls.createPayment.mockResolvedValue(ok({ order_no: 'QM2', pay_info: 'a=1', final_amount: 24 }))
    order.open({ goods: { id, name: '', price: 24 }, type: 'vip' })
    await order.pay(0, 24)
    order.close()

    vi.mocked(showConfirm).mockResolvedValue(false)
    calls.queryPaymentStatus.mockImplementation(async ({ order_no }) =>
      ok({ status: order_no === 'QM1' ? 1 : 0 }),
    )
    order.open({ ...firstItem })
    await order.pay(0, 24)
    expect(vi.mocked(showConfirm).mock.lastCall![0]).toContain('上一笔订单已支付成功')
    expect(calls.createPayment).toHaveBeenCalledTimes(2)
  },
)

it.each([
  ['cancelled the payment of a second order', async () => ok({ order_no: 'QM2', pay_info: 'a=1' })],
  [
    'tried again, but the reply to the second order was lost',
    () => Promise.reject({ message: '', isReplyLost: true }),
  ],
])(
  'a payment that has failed in Alipay, but is confirmed by the service later, completes the purchase, even if the user has meanwhile %s',
  async (_, createSecondOrder) => {
    cashier.mockResolvedValueOnce({ paid: false, status: '6002', message: '' })
    const { order } = open('word')
    await order.pay(0, 24)
    calls.createPayment.mockImplementation(createSecondOrder)
    await order.pay(0, 24)

    calls.queryPaymentStatus.mockImplementation(async ({ order_no }) =>
      ok({ status: order_no === 'QM1' ? 1 : 0 }),
    )
    await order.pay(0, 24)
    expect(lastAlert()).toBe('支付成功')
    expect(calls.createPayment).toHaveBeenCalledTimes(2)
  },
)

/** Opens the payment sheet again and taps the pay button, which opens the web page for a new order. */
async function payOnWebPage(order: ReturnType<typeof open>['order'], order_no: string) {
  const newOrder = { order_no, pay_url: 'https://pay.example/1', final_amount: 24 }
  calls.createPayment!.mockResolvedValue(ok(newOrder))
  order.open({ ...order.item.value })
  await order.pay(0, 24)
}

it('a user who has left the payment page several times without paying is asked only once before the next attempt, and not at all after half an hour', async () => {
  phone.canPayInApp = false
  vi.mocked(showConfirm).mockResolvedValue(true)
  const { order } = open('vip')
  for (const [minutes, questions] of [
    [0, 0],
    [1, 1],
    [1, 1],
    [31, 0],
  ] as const) {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    vi.mocked(showConfirm).mockClear()
    await payOnWebPage(order, `QM${calls.createPayment!.mock.calls.length}`)
    expect(showConfirm).toHaveBeenCalledTimes(questions)
    expect(navigateTo).toHaveBeenCalled()
  }
})

it('after a successful payment, the user can buy the same package again without a warning, even if they had left an earlier payment page without paying', async () => {
  phone.canPayInApp = false
  vi.mocked(showConfirm).mockResolvedValue(true)
  const { order } = open('word')
  for (const order_no of ['QM1', 'QM2']) {
    await payOnWebPage(order, order_no)
  }
  calls.queryPaymentStatus.mockImplementation(async ({ order_no }) =>
    ok({ status: order_no === 'QM2' ? 1 : 0 }),
  )
  await vi.advanceTimersByTimeAsync(3000)
  expect(lastAlert()).toBe('支付成功')

  vi.mocked(showConfirm).mockClear()
  order.open({ ...order.item.value })
  await order.pay(0, 24)
  expect(showConfirm).not.toHaveBeenCalled()
  expect(calls.createPayment).toHaveBeenCalledTimes(3)
})

it('a user who has left a payment page, has then paid for the package, and buys it again is only asked whether to buy another one', async () => {
  phone.canPayInApp = false
  vi.mocked(showConfirm).mockResolvedValue(true)
  const { order } = open('word')
  for (const order_no of ['QM1', 'QM2']) {
    await payOnWebPage(order, order_no)
    await waitForLastPoll()
  }
  // The second order is paid after the app has stopped asking the service about it.
  calls.queryPaymentStatus.mockImplementation(async ({ order_no }) =>
    ok({ status: order_no === 'QM2' ? 1 : 0 }),
  )

  vi.mocked(showConfirm).mockClear()
  order.open({ ...order.item.value })
  await order.pay(0, 24)
  const questions = vi.mocked(showConfirm).mock.calls.map(([question]) => question)
  expect(questions).toEqual(['上一笔订单已支付成功。\n要再买一份吗？'])
  expect(calls.createPayment).toHaveBeenCalledTimes(3)
})

it('until the 啾币 of an order that is paid on the web are credited, the user is warned before creating another order', async () => {
  const payment_url = 'https://pay.example/1'
  calls.createChirpPayment.mockResolvedValue(ok({ order_no, pay_info: 'a=1', payment_url }))
  cashier.mockResolvedValue({ paid: false, status: '4000', message: '' })
  vi.mocked(openSystemBrowser).mockResolvedValue(true)
  vi.mocked(showConfirm).mockResolvedValue(false)
  const { order } = open('chirp')
  await order.pay(0, 24)
  await order.payOnWeb()
  order.close()
  order.open({ ...order.item.value })
  await order.pay(0, 24)
  expect(calls.createChirpPayment).toHaveBeenCalledTimes(1)

  vi.mocked(showConfirm).mockResolvedValue(true)
  await order.pay(0, 24)
  await order.payOnWeb()
  calls.queryChirpPaymentStatus.mockResolvedValue(ok({ status: 'paid', coins: 60 }))
  await waitForLastPoll()
  expect(lastAlert()).toBe('已到账 60 啾币')
  vi.mocked(showConfirm).mockClear()
  order.open({ ...order.item.value })
  await order.pay(0, 24)
  expect(calls.createChirpPayment).toHaveBeenCalledTimes(3)
  expect(showConfirm).not.toHaveBeenCalled()
})

it('a 啾币 order whose payment was cancelled can still be paid until the service says that the order has expired', async () => {
  const { order, events } = open('chirp')
  await order.pay(0, 24)
  calls.resumeChirpPayment.mockResolvedValueOnce(ok({ order_no, pay_info: 'new', expires_in: 300 }))
  await order.pay(0, 24)
  expect(cashier).toHaveBeenLastCalledWith('new')
  expect(order.secondsLeft.value).toBe(300)
  calls.resumeChirpPayment.mockRejectedValueOnce({ code: 410, response: { status: 410 } })
  await order.pay(0, 24)
  expect(order.message.value).toBe('订单已超时，请重新下单')
  expect(order.isBlocked.value).toBe(true)
  expect(cashier).toHaveBeenCalledTimes(2)
  expect(events.coinOrderCreated).toHaveBeenCalledTimes(1)
})

it.each([
  ['fails', () => Promise.reject({ code: 500, response: { status: 500 } }), 200],
  ['sends no remaining time', () => Promise.resolve(ok({ order_no, status: 'pending' })), 200],
  ['sends the remaining time', () => Promise.resolve(ok({ order_no, expires_in: '250' })), 250],
])(
  'the countdown until a 啾币 order expires stays correct when the user pays again and the service %s',
  async (_, reply, left) => {
    calls.createChirpPayment.mockResolvedValue(ok({ order_no, pay_info: 'a=1', expires_in: 300 }))
    const { order } = open('chirp')
    await order.pay(0, 24)
    await vi.advanceTimersByTimeAsync(100_000)
    calls.resumeChirpPayment.mockImplementation(reply)
    await order.pay(0, 24)
    expect(cashier).toHaveBeenCalledTimes(2)
    expect(order.secondsLeft.value).toBe(left)
  },
)

it('a 啾币 order is paid on its web page if the phone cannot open Alipay', async () => {
  phone.canPayInApp = false
  const payment_url = 'https://pay.example/1'
  calls.resumeChirpPayment.mockResolvedValue(ok({ order_no, payment_url }))
  await open('chirp').order.pay(0, 24)
  expect(calls.resumeChirpPayment).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ pay_method: 'h5' }),
  )
  expect(navigateTo).toHaveBeenCalledWith('/pages/webview/webview', { url: payment_url })
})

it.each(['sheet', 'page'])(
  'if the user closes the %s while an order is being created, the `coinOrderCreated` event is still sent, but Alipay does not open',
  async (place) => {
    const { order, events, page } = open('chirp')
    const paying = order.pay(0, 24)
    if (place === 'page') page.stop()
    else {
      order.close()
      order.open({ goods: { id: 2, name: '', price: 6 }, type: 'chirp' })
    }
    await paying
    expect(events.coinOrderCreated).toHaveBeenCalledWith(order_no)
    expect(cashier).not.toHaveBeenCalled()
    expect(order.resumableOrder.value).toBeUndefined()
  },
)

it.each([
  ['opened if its address begins with https', 'https://pay.example/1', '', true],
  [
    'not opened if its address is not encrypted (http instead of https)',
    'http://pay.example/1',
    '当前订单暂未提供网页收银台，请联系客服',
    false,
  ],
  [
    'not opened if its address would run a script',
    'javascript:alert(1)',
    '当前订单暂未提供网页收银台，请联系客服',
    false,
  ],
])('the web page on which the user can pay an order is %s', async (_, payment_url, text, opens) => {
  cashier.mockResolvedValue({ paid: false, status: '4000', message: '' })
  vi.mocked(openSystemBrowser).mockResolvedValue(true)
  const { order } = open('chirp')
  await order.pay(0, 24)
  calls.resumeChirpPayment.mockResolvedValue(ok({ order_no, payment_url }))
  await order.payOnWeb()
  expect(order.message.value).toBe(text)
  expect(openSystemBrowser).toHaveBeenCalledTimes(opens ? 1 : 0)
  expect(order.awaitingResult.value).toBe(opens)
})

it.each([
  [
    'why the service has refused it',
    () => Promise.resolve({ code: 400, msg: '优惠券已过期' }),
    '优惠券已过期',
  ],
  [
    'why the service has refused it with an HTTP error',
    () => Promise.reject({ msg: '套餐已下架' }),
    '套餐已下架',
  ],
  ['"创建订单失败" after an error without a reason', () => Promise.reject({ message: '' }), '创建订单失败'],
  [
    '"创建订单失败" if the order has no payment data',
    () => Promise.resolve(ok({ order_no: 'QM1' })),
    '创建订单失败',
  ],
  [
    '"支付成功" if the order costs nothing',
    () => Promise.resolve(ok({ order_no: 'QM1', final_amount: '0.00' })),
    '支付成功',
  ],
])('after a user has tried to order a package, the app shows %s', async (_, reply, text) => {
  calls.createPayment.mockImplementation(reply)
  const { order } = open('combined')
  await order.pay(0, 24)
  expect(lastAlert()).toBe(text)
  expect(cashier).not.toHaveBeenCalled()
})

it.each([
  ['are loaded again if the service refuses an order in its reply', () => Promise.resolve({ code: 400 }), 1],
  [
    'are loaded again if the service refuses an order with an HTTP error',
    () => Promise.reject({ response: { status: 400 } }),
    1,
  ],
  ['are not loaded again if the reply to an order is lost', () => Promise.reject({ isReplyLost: true }), 0],
])('the coupons of the user %s', async (_, reply, times) => {
  calls.createPayment.mockImplementation(reply)
  const { order, events } = open('combined')
  await order.pay(7, 24)
  expect(events.refused).toHaveBeenCalledTimes(times)
})

it.each([
  ['no reply', () => Promise.reject({ message: '', isReplyLost: true })],
  ['a web page instead of a reply', () => Promise.resolve('<html>' as never)],
  ['a server error', () => Promise.reject({ code: 500, response: { status: 500 } })],
])(
  'if a free order gets %s, the payment sheet closes and the user is told to look at the purchases before trying again',
  async (_, reply) => {
    calls.createPayment.mockImplementation(reply)
    const { order } = open('combined')
    await order.pay(7, 0)
    expect(lastAlert()).toBe('暂时无法确认订单，请先在购买记录中查看，避免重复购买')
    expect(order.isOpen.value).toBe(false)
  },
)

it('the user has to confirm the price if Alipay would charge more than the payment sheet shows', async () => {
  const { order } = open('vip')
  for (const [due, answer, asked, paid] of [
    [23.99, false, 0, 1],
    [19.2, true, 1, 2],
    [19.2, false, 2, 2],
  ] as const) {
    vi.mocked(showConfirm).mockResolvedValue(answer)
    await order.pay(0, due)
    expect(showConfirm).toHaveBeenCalledTimes(asked)
    expect(cashier).toHaveBeenCalledTimes(paid)
  }
  expect(vi.mocked(showConfirm).mock.lastCall![0]).toContain('¥24.00')
  expect(order.isOpen.value).toBe(false)
})
