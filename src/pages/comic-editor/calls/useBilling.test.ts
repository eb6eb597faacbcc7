import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { failureOf } from '@/api/request-client'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from './comic-action'
import { useBilling } from './useBilling'

vi.mock('./comic-action', () => ({ callComicAction: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn() }))

const service = vi.mocked(callComicAction)
const asks = (cost: number, more = {}) => ({
  need_billing_confirm: 1,
  billing: { action: 'shot', total_cost: cost, word_balance: 5000, ...more },
})
const sent = (action: string) =>
  service.mock.calls.filter(([name]) => name === action).map(([, body]) => body as Record<string, any>)

let tokens: number
beforeEach(() => {
  vi.clearAllMocks()
  tokens = 0
  service.mockImplementation(async (action, body: any) => {
    if (action === 'confirm_comic_billing') return { token: `t${++tokens}` }
    return body.billing_token ? { paid: body } : asks(body.shot_id * 100)
  })
})

function open() {
  const scope = effectScope()
  const billing = scope.run(useBilling)!
  const order = (shot_id: number) => billing.callBilledComicAction('generate_shot_image', { shot_id })
  return { ...billing, order, leave: () => scope.stop() }
}

it('prices wait for their turn, and each order gets its own answer', async () => {
  const { order, question, closeBillingSheet } = open()
  const [first, second] = [order(1), order(2)]
  await vi.waitFor(() => expect(question.value?.cost).toBe(100))

  await closeBillingSheet(true)
  expect(await first).toEqual({ paid: { shot_id: 1, billing_token: 't1' } })
  expect(question.value?.cost).toBe(200)

  void closeBillingSheet(false)
  await expect(second).rejects.toThrow('已取消')
  expect(question.value).toBeUndefined()
  expect(sent('generate_shot_image')).toHaveLength(3)
})

it('one consent is one charge, whatever is tapped until the token is there', async () => {
  const { order, question, closeBillingSheet } = open()
  const drawn = order(1)
  await vi.waitFor(() => expect(question.value).toBeDefined())
  await Promise.all([closeBillingSheet(true), closeBillingSheet(true), closeBillingSheet(false)])
  await drawn
  expect(sent('confirm_comic_billing')).toEqual([{ action: 'shot', quantity: 1, use_free: false }])
})

it('a free chance is taken unless its user wants to keep it, anew for each price', async () => {
  service.mockImplementation(async (action) =>
    action === 'confirm_comic_billing' ? { token: 't' } : asks(100, { can_use_free: 1 }),
  )
  const { order, question, useFree, closeBillingSheet } = open()
  void order(1).catch(() => {})
  await vi.waitFor(() => expect(question.value).toBeDefined())
  expect(useFree.value).toBe(true)
  useFree.value = false
  await closeBillingSheet(true)
  expect(sent('confirm_comic_billing')[0]!.use_free).toBe(false)

  // The service asks for the same order once more.
  await vi.waitFor(() => expect(question.value).toBeDefined())
  expect(useFree.value).toBe(true)
})

it('a price that could not be confirmed fails its order, and nothing is sent', async () => {
  const { order, question, closeBillingSheet } = open()
  const drawn = order(1)
  await vi.waitFor(() => expect(question.value).toBeDefined())
  service.mockRejectedValue(new Error('字包余额不足'))
  void closeBillingSheet(true)
  await expect(drawn).rejects.toThrow('字包余额不足')
  expect(question.value).toBeUndefined()
  expect(sent('generate_shot_image')).toHaveLength(1)
})

it.each([
  ['was refused', new Error('队列已满'), ['t1', 't1']],
  ['has never arrived', failureOf({ message: '网络', isUnanswered: true }), ['t1', 't1']],
  ['had used its token all the same', null, ['t1', 't1', 't2']],
])('what was paid for is not paid for again after a try that %s', async (_, failure, used) => {
  const { order, question, closeBillingSheet } = open()
  const pay = async () => {
    await vi.waitFor(() => expect(question.value).toBeDefined())
    await closeBillingSheet(true)
  }
  const usual = service.getMockImplementation()!
  const refused = new Error('计费确认已失效')
  service.mockImplementation(async (action, body: any) => {
    const isFirst = sent('generate_shot_image').filter(({ billing_token }) => billing_token).length < 2
    if (body.billing_token === 't1' && (isFirst || !failure)) throw failure ?? refused
    return usual(action, body)
  })
  const first = order(1)
  const failed = expect(first).rejects.toThrow()
  await pay()
  await failed
  const second = order(1)
  if (!failure) await pay()
  expect(await second).toMatchObject({ paid: { shot_id: 1 } })
  const tokens = sent('generate_shot_image').flatMap(({ billing_token }) => billing_token ?? [])
  expect(tokens).toEqual(used)
})

it('whoever has left is asked no price, and what they agreed to goes out', async () => {
  const { order, question, closeBillingSheet, leave } = open()
  const [agreed, waiting] = [order(1), order(2)]
  await vi.waitFor(() => expect(question.value).toBeDefined())
  const closing = closeBillingSheet(true)
  leave()
  await expect(waiting).rejects.toThrow('已取消')
  await closing
  expect(await agreed).toEqual({ paid: { shot_id: 1, billing_token: 't1' } })

  await expect(order(3)).rejects.toThrow('已取消')
  expect(sent('generate_shot_image').map(({ shot_id }) => shot_id)).toEqual([1, 2, 1])
})

it.each([
  [{ need_confirm: 1, message: '重画吗？' }, '重画吗？'],
  [{ need_confirm: 1 }, '确定要继续吗？'],
])('a plain question comes first, and no ends it', async (reply, text) => {
  service.mockImplementation(async (_, body: any) => (body.confirmed ? { status: 'queued' } : reply))
  const { order } = open()
  vi.mocked(showConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await expect(order(1)).rejects.toThrow('已取消')
  expect(service).toHaveBeenCalledOnce()
  expect(showConfirm).toHaveBeenCalledWith(text)
  expect(await order(1)).toEqual({ status: 'queued' })
})
