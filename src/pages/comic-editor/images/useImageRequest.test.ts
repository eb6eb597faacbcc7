import { beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { createApiError } from '@/api/request-client'
import { callComicAction } from '../calls/comic-action'
import { useImageRequest, type EditorForImages } from './useImageRequest'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))

const shot = { id: 4, shot_no: 1, shot_image_url: 'old.png' }
const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })

const sendBilled = vi.fn()
const discardUsedPayment = vi.fn()
const saveScene = vi.fn()
const add = vi.fn()
const reloadWithPictures = vi.fn()
const requestedShotIds = reactive(new Set<string>())
let isShotQueued: boolean
let queueReload: Promise<unknown>

function createRequestImage() {
  const reloadQueue = () => queueReload
  return useImageRequest({
    projectId: ref(1),
    pages: {
      currentPage: ref({ id: 2, page_no: 1 }),
      rethrowAndReloadIfGone: (failure: Error) => Promise.reject(failure),
    },
    shotChanges: { saveScene },
    queue: {
      requestedShotIds,
      add,
      reload: reloadQueue,
      reloadWithPictures,
      isShotQueued: () => isShotQueued,
    },
    billing: { callBilledComicAction: sendBilled, discardUsedPayment },
  } as unknown as EditorForImages)
}
const draw = (requestImage: ReturnType<typeof createRequestImage>) =>
  requestImage({ action: 'generate_shot_image', shot, fields: {} })

beforeEach(() => {
  vi.resetAllMocks()
  requestedShotIds.clear()
  isShotQueued = false
  queueReload = Promise.resolve()
  reloadWithPictures.mockImplementation(() => queueReload)
  saveScene.mockResolvedValue(true)
  sendBilled.mockResolvedValue({ status: 'queued', render_id: 8 })
})

it('a second picture of the same shot cannot be requested until the queue is reloaded', async () => {
  let listed!: (value?: unknown) => void
  queueReload = new Promise((resolve) => (listed = resolve))
  const requestImage = createRequestImage()
  const [first, second] = [draw(requestImage), draw(requestImage)]
  expect(await second).toBeUndefined()
  expect(await first).toMatchObject({ status: 'queued' })
  expect(await draw(requestImage)).toBeUndefined()
  expect(sendBilled).toHaveBeenCalledOnce()
  expect(add).toHaveBeenCalledWith(expect.objectContaining({ render_id: 8, shot_id: 4 }))
  listed()
  await vi.waitFor(() => expect(requestedShotIds.size).toBe(0))
})

it.each([
  ['is in the queue (it may be finished a moment later)', { status: 'queued' }],
  ['is already finished', { status: 'completed' }],
])(
  'if the service replies that a requested picture %s, the pictures of the comic page are loaded again, so that the new one appears',
  async (_, reply) => {
    sendBilled.mockResolvedValue(reply)
    await draw(createRequestImage())
    expect(reloadWithPictures).toHaveBeenCalledOnce()
  },
)

it('no picture is requested if the scene of the shot could not be saved', async () => {
  saveScene.mockResolvedValue(false)
  expect(await draw(createRequestImage())).toBeUndefined()
  expect(sendBilled).not.toHaveBeenCalled()
  expect(requestedShotIds.size).toBe(0)
})

it.each([
  ['the request counts as successful if the shot is in the queue', true, 'old.png', 'queued'],
  ['the request counts as successful if the shot already has a new picture', false, 'new.png', 'completed'],
  [
    'the request counts as failed if the shot is not in the queue and has no new picture',
    false,
    'old.png',
    undefined,
  ],
])('if the reply to the request for a picture is lost, %s', async (_, queued, picture, status) => {
  sendBilled.mockRejectedValue(lost)
  vi.mocked(callComicAction).mockResolvedValue({ shots: [{ ...shot, shot_image_url: picture }] })
  isShotQueued = queued
  const reply = await draw(createRequestImage()).catch((failure) => failure)
  if (status) expect(reply.status).toBe(status)
  else expect(reply).toBe(lost)
  // If the service has accepted the request, the token that proves its payment is used up. It has to be deleted on
  // the device, or the app would send it with the next request, too.
  expect(discardUsedPayment).toHaveBeenCalledTimes(status ? 1 : 0)
})

it('after a picture request was refused, the picture can be requested again at once', async () => {
  sendBilled.mockRejectedValue(createApiError({ message: '已取消' }))
  isShotQueued = true
  await expect(draw(createRequestImage())).rejects.toThrow('已取消')
  expect(requestedShotIds.size).toBe(0)
})
