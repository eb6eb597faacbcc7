import { beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { createApiError } from '@/api/request-client'
import { callComicAction } from '../calls/comic-action'
import { useOrders, type OrdersEditor } from './useOrders'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))

const shot = { id: 4, shot_no: 1, shot_image_url: 'old.png' }
const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })

const bill = vi.fn()
const settle = vi.fn()
const saveScene = vi.fn()
const add = vi.fn()
const refresh = vi.fn()
const orderedShots = reactive(new Set<string>())
let isQueued: boolean
let listing: Promise<unknown>

function open() {
  const listAnew = () => listing
  return useOrders({
    projectId: ref(1),
    pages: {
      currentPage: ref({ id: 2, page_no: 1 }),
      rethrowAndReloadIfGone: (failure: Error) => Promise.reject(failure),
    },
    shotChanges: { saveScene },
    queue: {
      requestedShots: orderedShots,
      add,
      reload: listAnew,
      reloadWithImages: refresh,
      isQueued: () => isQueued,
    },
    billing: { callBilledComicAction: bill, clearPayment: settle },
  } as unknown as OrdersEditor)
}
const draw = (order: ReturnType<typeof open>) => order({ action: 'generate_shot_image', shot, fields: {} })

beforeEach(() => {
  vi.resetAllMocks()
  orderedShots.clear()
  isQueued = false
  listing = Promise.resolve()
  refresh.mockImplementation(() => listing)
  saveScene.mockResolvedValue(true)
  bill.mockResolvedValue({ status: 'queued', render_id: 8 })
})

it('a shot takes one order until the queue was asked for it', async () => {
  let listed!: (value?: unknown) => void
  listing = new Promise((resolve) => (listed = resolve))
  const order = open()
  const [first, second] = [draw(order), draw(order)]
  expect(await second).toBeUndefined()
  expect(await first).toMatchObject({ status: 'queued' })
  expect(await draw(order)).toBeUndefined()
  expect(bill).toHaveBeenCalledOnce()
  expect(add).toHaveBeenCalledWith(expect.objectContaining({ render_id: 8, shot_id: 4 }))
  listed()
  await vi.waitFor(() => expect(orderedShots.size).toBe(0))
})

it.each([{ status: 'queued' }, { status: 'completed' }])(
  'what is drawn before the queue can be asked shows all the same: %o',
  async (reply) => {
    bill.mockResolvedValue(reply)
    await draw(open())
    expect(refresh).toHaveBeenCalledOnce()
  },
)

it('nothing is ordered for a scene that the service has not taken', async () => {
  saveScene.mockResolvedValue(false)
  expect(await draw(open())).toBeUndefined()
  expect(bill).not.toHaveBeenCalled()
  expect(orderedShots.size).toBe(0)
})

it.each([
  ['waits in the queue', true, 'old.png', 'queued'],
  ['is drawn already', false, 'new.png', 'completed'],
  ['was never taken', false, 'old.png', undefined],
])('an order without an answer is looked for: it %s', async (_, queued, picture, status) => {
  bill.mockRejectedValue(lost)
  vi.mocked(callComicAction).mockResolvedValue({ shots: [{ ...shot, shot_image_url: picture }] })
  isQueued = queued
  const reply = await draw(open()).catch((failure) => failure)
  if (status) expect(reply.status).toBe(status)
  else expect(reply).toBe(lost)
  // What was taken is not sent once more for the same payment.
  expect(settle).toHaveBeenCalledTimes(status ? 1 : 0)
})

it('a refusal is told at once, and the shot is free', async () => {
  bill.mockRejectedValue(createApiError({ message: '已取消' }))
  isQueued = true
  await expect(draw(open())).rejects.toThrow('已取消')
  expect(orderedShots.size).toBe(0)
})
