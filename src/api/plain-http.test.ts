import { beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure, request } from '@/platform/http'
import { plainHttp } from './plain-http'

vi.mock('@/platform/http', async (original) => ({ ...(await original<object>()), request: vi.fn() }))
const network = vi.mocked(request)
beforeEach(() => void network.mockReset())

it('a refusal with the HTTP status 200 is returned like any reply', async () => {
  const body = { code: 500, msg: '暂停兑换' }
  network.mockResolvedValue({ status: 200, headers: {}, data: body })
  expect(await plainHttp.post('/api/points_mall.php?action=exchange')).toBe(body)
  expect(network.mock.lastCall![0]).toMatchObject({ method: 'POST', data: {}, timeout: 300_000 })
})

it.each([
  [404, '<html><title>Not\n Found</title>', 'HTTP 404：Not Found', false],
  [500, '<b>Fatal error</b>: Allowed memory size of 128 MB exhausted', 'HTTP 500：Fatal error', true],
  [500, 'PHP Uncaught PDOException: gone<br>', 'HTTP 500：Uncaught PDOException: gone', true],
  [500, { code: 500, msg: '维护中' }, 'HTTP 500', false],
  [502, '<title>Bad Gateway</title>', 'HTTP 502：Bad Gateway', true],
])(
  'a reply with the HTTP status %i and the body %o causes the error "%s"',
  async (status, data, message, isReplyLost) => {
    network.mockResolvedValue({ status, headers: {}, data })
    await expect(plainHttp.get('/api/comic.php')).rejects.toMatchObject({
      message,
      isReplyLost,
      response: { status, data },
    })
  },
)

it('if the connection is lost, the error has a message for the user', async () => {
  network.mockRejectedValue(new HttpFailure('timeout'))
  await expect(plainHttp.get('/api/comic.php')).rejects.toMatchObject({
    message: '您的网络遇到问题，请刷新后重试',
    code: -2,
    isReplyLost: true,
  })
})
