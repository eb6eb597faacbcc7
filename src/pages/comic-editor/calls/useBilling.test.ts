import { beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { maybeChargedText } from '@/api/failure-keywords'
import { createApiError } from '@/api/request-client'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from './comic-action'
import { useBilling } from './useBilling'

vi.mock('./comic-action', () => ({ callComicAction: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn() }))

const service = vi.mocked(callComicAction)
const priceReply = (cost: number, more = {}) => ({
  need_billing_confirm: 1,
  billing: { action: 'shot', total_cost: cost, word_balance: 5000, ...more },
})
const sentBodies = (action: string) =>
  service.mock.calls.filter(([name]) => name === action).map(([, body]) => body as Record<string, any>)

let tokens: number
beforeEach(() => {
  vi.restoreAllMocks()
  vi.clearAllMocks()
  localStorage.clear()
  tokens = 0
  service.mockImplementation(async (action, body: any) => {
    if (action === 'confirm_comic_billing') return { token: `t${++tokens}` }
    return body.billing_token ? { paid: body } : priceReply(body.shot_id * 100)
  })
})

function open() {
  const scope = effectScope()
  const billing = scope.run(useBilling)!
  const generate = (shot_id: number) => billing.callBilledComicAction('generate_shot_image', { shot_id })
  return { ...billing, generate, leave: () => scope.stop() }
}

it('if two requests cost credits, the user is asked about one price after the other, and each request gets its own answer', async () => {
  const { generate, question, closeBillingSheet } = open()
  const [first, second] = [generate(1), generate(2)]
  await vi.waitFor(() => expect(question.value?.cost).toBe(100))

  await closeBillingSheet(true)
  expect(await first).toEqual({ paid: { shot_id: 1, billing_token: 't1' } })
  expect(question.value?.cost).toBe(200)

  void closeBillingSheet(false)
  await expect(second).rejects.toThrow('已取消')
  expect(question.value).toBeUndefined()
  expect(sentBodies('generate_shot_image')).toHaveLength(3)
})

it('the user is charged once, even if more buttons are tapped before the payment is confirmed', async () => {
  const { generate, question, closeBillingSheet } = open()
  const drawn = generate(1)
  await vi.waitFor(() => expect(question.value).toBeDefined())
  await Promise.all([closeBillingSheet(true), closeBillingSheet(true), closeBillingSheet(false)])
  await drawn
  expect(sentBodies('confirm_comic_billing')).toEqual([{ action: 'shot', quantity: 1, use_free: false }])
})

it('a free try is preselected in each price question, and the user can deselect it', async () => {
  service.mockImplementation(async (action) =>
    action === 'confirm_comic_billing' ? { token: 't' } : priceReply(100, { can_use_free: 1 }),
  )
  const { generate, question, useFree, closeBillingSheet } = open()
  void generate(1).catch(() => {})
  await vi.waitFor(() => expect(question.value).toBeDefined())
  expect(useFree.value).toBe(true)
  useFree.value = false
  await closeBillingSheet(true)
  expect(sentBodies('confirm_comic_billing')[0]!.use_free).toBe(false)

  // The mocked service always replies with a price, even after the payment. So the app asks about the price again.
  await vi.waitFor(() => expect(question.value).toBeDefined())
  expect(useFree.value).toBe(true)
})

it('if the payment fails, no picture is generated', async () => {
  const { generate, question, closeBillingSheet } = open()
  const drawn = generate(1)
  await vi.waitFor(() => expect(question.value).toBeDefined())
  service.mockRejectedValue(new Error('字包余额不足'))
  void closeBillingSheet(true)
  await expect(drawn).rejects.toThrow('字包余额不足')
  expect(question.value).toBeUndefined()
  expect(sentBodies('generate_shot_image')).toHaveLength(1)
})

describe('a paid request', () => {
  const refused = createApiError({ message: '队列已满', code: 429 })
  const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
  const used = (message: string, code: number) => createApiError({ message, code })

  /** Makes the next paid requests fail with these errors. All later ones succeed. */
  function fail(...failures: Error[]) {
    const usual = service.getMockImplementation()!
    service.mockImplementation(async (action, body: any) => {
      const failure = body.billing_token && failures.shift()
      if (failure) throw failure
      return usual(action, body)
    })
  }
  /**
   * Generates a picture, and agrees to the price if the app asks for it. `isAsked` tells whether the app has asked.
   * `outcome` is the token that proves the payment, or the message of the error.
   */
  async function draw({ generate, question, closeBillingSheet }: ReturnType<typeof open>, shot: number) {
    const drawn = generate(shot).catch((failure) => failure)
    const isAsked = await Promise.race([
      drawn.then(() => false),
      vi.waitUntil(() => question.value).then(() => true),
    ])
    if (isAsked) await closeBillingSheet(true)
    const outcome = await drawn
    return { isAsked, outcome: outcome.message ?? outcome.paid.billing_token }
  }

  it.each([
    ['was refused because the queue was full', refused, '队列已满'],
    [
      'was refused because the description of the picture was invalid',
      createApiError({ message: '画面描述无效', code: 400 }),
      '画面描述无效',
    ],
    ['got no reply', lost, maybeChargedText],
  ])(
    'is not charged again if the user repeats it after it %s, even if the editor was closed in between',
    async (_, failure, told) => {
      fail(failure, failure)
      const first = open()
      expect(await draw(first, 1)).toEqual({ isAsked: true, outcome: told })
      expect(await draw(first, 1)).toEqual({ isAsked: false, outcome: told })
      expect(await draw(first, 2), 'of another shot').toEqual({ isAsked: true, outcome: 't2' })
      first.leave()
      const next = open()
      expect(await draw(next, 1)).toEqual({ isAsked: false, outcome: 't1' })
      expect(await draw(next, 1)).toEqual({ isAsked: true, outcome: 't3' })
    },
  )

  it.each([
    ['has to be confirmed again', '请重新确认', 409],
    ['is invalid', '计费令牌无效', 400],
    ['was already used', '计费确认已使用', 500],
  ])(
    'that failed has to be paid for again if the service says that its payment %s',
    async (_, message, code) => {
      fail(lost, used(message, code), refused)
      const editor = open()
      await draw(editor, 1)
      const found = await editor.generate(1).catch((failure) => failure)
      expect(found, 'to be looked for').toMatchObject({ message, isReplyLost: true })
      expect(await draw(editor, 1)).toEqual({ isAsked: true, outcome: '队列已满' })
      vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60_000)
      expect(await draw(editor, 1)).toEqual({ isAsked: true, outcome: 't3' })
    },
  )

  it('is not paid for a second time without asking the user, even if the reply to the first payment was lost', async () => {
    const usual = service.getMockImplementation()!
    service.mockImplementation(async (action, body) => {
      if (action === 'confirm_comic_billing') throw lost
      return usual(action, body)
    })
    expect(await draw(open(), 1)).toEqual({ isAsked: true, outcome: maybeChargedText })
    const again = open().generate(1)
    await vi.waitUntil(() => dialogQueue.length)
    ;(dialogQueue[0] as QueuedModal).answer({ confirm: false, cancel: true })
    await expect(again).rejects.toThrow('已取消生成')
    expect(sentBodies('confirm_comic_billing')).toHaveLength(1)
  })
})

it('leaving the editor cancels open price questions, but a request that the user has agreed to is still sent', async () => {
  const { generate, question, closeBillingSheet, leave } = open()
  const [agreed, waiting] = [generate(1), generate(2)]
  await vi.waitFor(() => expect(question.value).toBeDefined())
  const closing = closeBillingSheet(true)
  leave()
  await expect(waiting).rejects.toThrow('已取消')
  await closing
  expect(await agreed).toEqual({ paid: { shot_id: 1, billing_token: 't1' } })

  await expect(generate(3)).rejects.toThrow('已取消')
  expect(sentBodies('generate_shot_image').map(({ shot_id }) => shot_id)).toEqual([1, 2, 1])
})

it.each([
  [{ need_confirm: 1, message: '重画吗？' }, '重画吗？'],
  [{ need_confirm: 1 }, '确定要继续吗？'],
])(
  'if the service asks for a confirmation, a picture is only generated once the user confirms',
  async (reply, text) => {
    service.mockImplementation(async (_, body: any) => (body.confirmed ? { status: 'queued' } : reply))
    const { generate } = open()
    vi.mocked(showConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
    await expect(generate(1)).rejects.toThrow('已取消')
    expect(service).toHaveBeenCalledOnce()
    expect(showConfirm).toHaveBeenCalledWith(text)
    expect(await generate(1)).toEqual({ status: 'queued' })
  },
)
