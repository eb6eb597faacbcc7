import { beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { maybeChargedText } from '@/api/failure-keywords'
import { createApiError } from '@/api/request-client'
import { openDialogs, type OpenModal } from '@/platform/dialogs'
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
  vi.restoreAllMocks()
  vi.clearAllMocks()
  localStorage.clear()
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

describe('what was paid for', () => {
  const refused = createApiError({ message: '队列已满', code: 429 })
  const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
  const used = (message: string, code: number) => createApiError({ message, code })

  /** What the next tries come to that bring a token; the service takes all further ones. */
  function fail(...failures: Error[]) {
    const usual = service.getMockImplementation()!
    service.mockImplementation(async (action, body: any) => {
      const failure = body.billing_token && failures.shift()
      if (failure) throw failure
      return usual(action, body)
    })
  }
  /** Resolves with whether it had to be paid for, and the token that went with it. */
  async function draw({ order, question, closeBillingSheet }: ReturnType<typeof open>, shot: number) {
    const drawn = order(shot).catch((failure) => failure)
    const isAsked = await Promise.race([
      drawn.then(() => false),
      vi.waitUntil(() => question.value).then(() => true),
    ])
    if (isAsked) await closeBillingSheet(true)
    const outcome = await drawn
    return { isAsked, outcome: outcome.message ?? outcome.paid.billing_token }
  }

  it.each([
    ['refused', refused, '队列已满'],
    ['refused for its words', createApiError({ message: '画面描述无效', code: 400 }), '画面描述无效'],
    ['never answered', lost, maybeChargedText],
  ])('is sent again for nothing when it was %s, in another visit, too', async (_, failure, told) => {
    fail(failure, failure)
    const first = open()
    expect(await draw(first, 1)).toEqual({ isAsked: true, outcome: told })
    expect(await draw(first, 1)).toEqual({ isAsked: false, outcome: told })
    expect(await draw(first, 2), 'of another shot').toEqual({ isAsked: true, outcome: 't2' })
    first.leave()
    const next = open()
    expect(await draw(next, 1)).toEqual({ isAsked: false, outcome: 't1' })
    expect(await draw(next, 1)).toEqual({ isAsked: true, outcome: 't3' })
  })

  it.each([
    ['请重新确认', 409],
    ['计费令牌无效', 400],
    ['计费确认已使用', 500],
  ])('has a new price once it is void (%s, %i), or after half an hour', async (message, code) => {
    fail(lost, used(message, code), refused)
    const editor = open()
    await draw(editor, 1)
    const found = await editor.order(1).catch((failure) => failure)
    expect(found, 'to be looked for').toMatchObject({ message, isReplyLost: true })
    expect(await draw(editor, 1)).toEqual({ isAsked: true, outcome: '队列已满' })
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60_000)
    expect(await draw(editor, 1)).toEqual({ isAsked: true, outcome: 't3' })
  })

  it('is asked about before it is paid for again, when nobody has confirmed the payment', async () => {
    const usual = service.getMockImplementation()!
    service.mockImplementation(async (action, body) => {
      if (action === 'confirm_comic_billing') throw lost
      return usual(action, body)
    })
    expect(await draw(open(), 1)).toEqual({ isAsked: true, outcome: maybeChargedText })
    const again = open().order(1)
    await vi.waitUntil(() => openDialogs.length)
    ;(openDialogs[0] as OpenModal).answer({ confirm: false, cancel: true })
    await expect(again).rejects.toThrow('已取消生成')
    expect(sent('confirm_comic_billing')).toHaveLength(1)
  })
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
