import { beforeEach, expect, test, vi } from 'vitest'
import { loadingTitle } from '@/platform/dialogs'
import { request, type HttpReply } from '@/platform/http'
import { listenAppEvent } from '@/platform/events'
import { definePages, navigateBack, navigateTo, pageStack, reLaunch, topPage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { isReplyLost } from './outcomes'
import { readAndClearExpiredUserId } from './expired-login'
import { networkText } from './failure-keywords'
import { API_BASE } from './origin'
import { confirmGenerationQuote } from './quote'
import { serviceClient, withoutLoginPage } from './service-client'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))
vi.mock('./quote', () => ({ confirmGenerationQuote: vi.fn(async (url, data) => ({ url, data })) }))

const network = vi.mocked(request)
const reply = (status: number, data: unknown = ''): HttpReply => ({ status, headers: {}, data })
const lastRequest = () => network.mock.lastCall![0]

/** Holds back the reply to the next request. The returned function sends it. */
function holdNextReply() {
  let answer!: (reply: HttpReply) => void
  network.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  return (data: HttpReply) => answer(data)
}

const page = async () => ({ default: {} })
definePages(
  ['pages/index/index', 'pages/novel/novel', 'pages/login/login'].map((path) => ({ path, title: '' })),
  { 'pages/index/index': page, 'pages/novel/novel': page, 'pages/login/login': page },
)
const openPages = () => pageStack.map(({ entry }) => entry.path.split('/').pop())

beforeEach(async () => {
  localStorage.clear()
  readAndClearExpiredUserId()
  network.mockReset().mockResolvedValue(reply(200, { code: 200 }))
  await reLaunch('pages/index/index')
})

test.each([
  // The columns: the name of the case, the URL, whether the `Authorization` and the `X-Auth-Token` header are sent,
  // and what is added to the URL.
  [
    'a request for the list of novels contains the login in its address and in one header',
    'novel.php?action=list',
    true,
    false,
    '&token=a%26b',
  ],
  [
    'a request without parameters contains the login in its address and in one header',
    'novel.php',
    true,
    false,
    '?token=a%26b',
  ],
  [
    'a request to log in again contains the login in its address and in two headers',
    'index.php?action=login',
    true,
    true,
    '&token=a%26b',
  ],
  [
    "a request for the user's likes contains the login in its address and in two headers",
    'creator.php?action=get_my_likes',
    true,
    true,
    '&token=a%26b',
  ],
  ['a request to analyse a wallpaper does not contain the login', 'analyze_wallpaper.php', false, false, ''],
  [
    'a request for the features of the writing community does not contain the login',
    'writing_community.php?action=features',
    false,
    false,
    '',
  ],
  [
    'a request for the pinned posts of the writing community contains the login in its address and in one header',
    'writing_community.php?action=home_pins',
    true,
    false,
    '&token=a%26b',
  ],
])('if the user is signed in, %s', async (_, address, bearer, extra, query) => {
  await serviceClient.get(`${API_BASE}/${address}`)
  expect(lastRequest().url).toBe(`${API_BASE}/${address}`)
  expect(Object.keys(lastRequest().headers!)).toEqual(['User-Agent'])

  setStorage('token', 'a&amp;b')
  await serviceClient.get(`${API_BASE}/${address}`)
  expect(lastRequest().url).toBe(`${API_BASE}/${address}${query}`)
  expect(lastRequest().headers!.Authorization).toBe(bearer ? 'Bearer a&b' : undefined)
  expect(lastRequest().headers!['X-Auth-Token']).toBe(extra ? 'a&b' : undefined)
})

test('the login is not sent to other servers', async () => {
  setStorage('token', 'secret')
  for (const url of ['https://other.example/novel.php', `${API_BASE}.example/novel.php`]) {
    await serviceClient.get(url)
    expect(JSON.stringify(lastRequest())).not.toContain('secret')
  }
})

test.each([
  [
    'the code, the message and the other fields of the reply',
    reply(403, { code: 4003, msg: '不行', left: 1 }),
    { code: 4003, msg: '不行', message: '不行', left: 1, response: { status: 403 } },
  ],
  [
    'the HTTP status as its code if the reply has only a message',
    reply(400, { message: '标题太长' }),
    { code: 400, msg: '标题太长', message: '标题太长' },
  ],
  [
    'the text of the reply as its message if the reply is plain text',
    reply(500, 'broken'),
    { code: 500, msg: 'broken', response: { status: 500, data: { msg: 'broken' } } },
  ],
  [
    'an empty message if the reply is an error page of a gateway',
    reply(502, '<html>Bad Gateway</html>'),
    { code: 502, msg: '', message: '' },
  ],
  [
    'the HTTP status as its message if the reply is empty',
    reply(500),
    { message: 'HTTP 500', response: { status: 500, data: '' } },
  ],
])('the error of a failed request has %s', async (_, answer, failure) => {
  network.mockResolvedValue(answer)
  await expect(serviceClient.get(`${API_BASE}/novel.php`)).rejects.toMatchObject(failure)
})

test.each([
  [
    { message: 'request:fail Network error', code: -1 },
    { message: networkText, code: -1 },
  ],
  [
    { message: 'Request TIMEOUT', code: -2 },
    { message: networkText, code: -2 },
  ],
  [{}, { message: networkText }],
  [{ message: 'ECONNREFUSED' }, { message: networkText, isNetworkError: true }],
])(
  'if no reply to a request arrives, the error message is about the network (original error: %j)',
  async (cause, failure) => {
    network.mockRejectedValue(cause)
    await expect(serviceClient.get(`${API_BASE}/novel.php`)).rejects.toMatchObject(failure)
  },
)

test.each<[string, () => Promise<HttpReply>, boolean, string]>([
  ['false for a refusal with the HTTP status 200', async () => reply(200, { code: 500 }), false, ''],
  ['false for a server error with a message', async () => reply(500, { msg: '太忙' }), false, '太忙'],
  ['false for a refusal without a body', async () => reply(403), false, 'HTTP 403'],
  ['true for an empty reply', async () => reply(200), true, ''],
  ['true for an error page', async () => reply(500, '<html>'), true, ''],
  ['true for a gateway error in plain text', async () => reply(504, 'upstream request timeout'), true, ''],
  ['true for a gateway error as JSON', async () => reply(502, { msg: 'no live upstreams' }), true, ''],
  [
    'true for a timeout',
    () => Promise.reject({ message: 'request:fail timeout', code: -2 }),
    true,
    networkText,
  ],
])('`isReplyLost` returns %s', async (_, answer, isLost, message) => {
  network.mockImplementation(answer)
  const outcome = await serviceClient.post(`${API_BASE}/novel.php`).catch((failure) => failure)
  expect(isReplyLost(outcome)).toBe(isLost)
  expect(outcome.message ?? '').toBe(message)
})

test('a reply with the code 401, but the HTTP status 200, does not sign the user out', async () => {
  setStorage('token', 'one')
  network.mockResolvedValue(reply(200, { code: 401, msg: '请登录' }))
  expect(await serviceClient.get(`${API_BASE}/novel.php`)).toEqual({ code: 401, msg: '请登录' })
  expect(getStorage('token')).toBe('one')
  expect(openPages()).toEqual(['index'])
})

test('if several requests fail because the login has expired, the login page opens only once', async () => {
  const onLoginEnded = vi.fn()
  const stopListening = listenAppEvent('loginExpired', onLoginEnded)
  setStorage('token', 'one')
  setStorage('user', JSON.stringify({ user_id: 7 }))
  await navigateTo('pages/novel/novel')
  network.mockResolvedValue(reply(401, { msg: '登录已过期' }))

  const calls = ['novel.php', 'chapter.php'].map((file) => serviceClient.get(`${API_BASE}/${file}`))
  for (const call of calls) await expect(call).rejects.toMatchObject({ code: 401, msg: '登录已过期' })

  expect([getStorage('token'), getStorage('user')]).toEqual(['', ''])
  expect(topPage()?.query).toEqual({ expired: '1' })
  await navigateTo('pages/novel/novel')
  await expect(serviceClient.get(`${API_BASE}/novel.php`)).rejects.toMatchObject({ code: 401 })
  expect(openPages()).toEqual(['index', 'novel', 'login', 'novel'])
  expect([readAndClearExpiredUserId(), readAndClearExpiredUserId()]).toEqual(['7', ''])
  expect(onLoginEnded).toHaveBeenCalledOnce()
  stopListening()
})

test('if the login has expired, a request that the user has not asked for does not open the login page, but the next one does', async () => {
  setStorage('token', 'one')
  network.mockResolvedValue(reply(401, { msg: '登录已过期' }))
  const send = () => serviceClient.post(`${API_BASE}/novel.php`)
  await expect(withoutLoginPage(send)).rejects.toMatchObject({ code: 401 })
  expect([openPages(), getStorage('token')]).toEqual([['index'], 'one'])
  await expect(send()).rejects.toMatchObject({ code: 401 })
  expect(openPages()).toEqual(['index', 'login'])
})

test('a guest who has to log in is not told that a login has expired', async () => {
  network.mockResolvedValue(reply(401))
  await expect(serviceClient.get(`${API_BASE}/novel.php`)).rejects.toThrow('HTTP 401')
  expect([openPages(), topPage()?.query]).toEqual([['index', 'login'], {}])
})

test('a late reply that an old login has expired does not sign out a user who has logged in again', async () => {
  setStorage('token', 'old')
  const answer = holdNextReply()
  const call = serviceClient.get(`${API_BASE}/novel.php`)
  setStorage('token', 'new')
  answer(reply(401, { msg: '登录已过期' }))
  await expect(call).rejects.toMatchObject({ code: 401 })
  expect(getStorage('token')).toBe('new')
  expect(openPages()).toEqual(['index'])
})

test('the HTTP status 401 does not sign the user out if the request was sent without the login', async () => {
  setStorage('token', 'one')
  network.mockResolvedValue(reply(401))
  await expect(serviceClient.get(`${API_BASE}/analyze_wallpaper.php`)).rejects.toThrow('HTTP 401')
  expect(getStorage('token')).toBe('one')
})

test('after the user declines the price of a request, the request is not sent and no loading indicator appears', async () => {
  vi.mocked(confirmGenerationQuote).mockImplementationOnce(async () => {
    expect(loadingTitle.value).toBeUndefined()
    throw new Error('已取消生成')
  })
  const refusal = await serviceClient.post(`${API_BASE}/novel.php?action=generate_plot`, {}).catch((e) => e)
  expect([refusal.message, isReplyLost(refusal)]).toEqual(['已取消生成', false])
  expect(network).not.toHaveBeenCalled()
})

test('after the user agrees to the price of a request, the request is sent with the proof of this agreement', async () => {
  setStorage('token', 'one')
  vi.mocked(confirmGenerationQuote).mockImplementationOnce(async (url) => ({
    url: `${url}&proof`,
    data: '{}',
  }))
  await serviceClient.post(`${API_BASE}/novel.php?action=generate_plot`, { id: 1 })
  expect(lastRequest()).toMatchObject({
    url: `${API_BASE}/novel.php?action=generate_plot&token=one&proof`,
    data: '{}',
  })
})

test('several requests share one loading indicator with the title of the first', async () => {
  const post = (address: string, showLoading?: boolean) =>
    serviceClient.post(`${API_BASE}/${address}`, {}, { showLoading })
  const [first, second, chat, quiet] = [holdNextReply(), holdNextReply(), holdNextReply(), holdNextReply()]
  const calls = [
    post('novel.php?action=save%5Foutline'),
    post('novel.php?action=publish'),
    post('chat.php?action=send_message'),
    post('novel.php?action=list', false),
  ]
  await vi.waitFor(() => expect(network).toHaveBeenCalledTimes(4))
  expect(loadingTitle.value).toBe('保存中，请稍候...')
  for (const end of [first, chat, quiet]) end(reply(200))
  await Promise.all([calls[0], calls[2], calls[3]])
  expect(loadingTitle.value).toBe('保存中，请稍候...')
  second(reply(500))
  await expect(calls[1]).rejects.toThrow()
  expect(loadingTitle.value).toBeUndefined()

  void serviceClient.get(`${API_BASE}/novel.php`)
  expect(loadingTitle.value).toBeUndefined()
})

test('the loading indicator disappears when the user leaves the page', async () => {
  await navigateTo('pages/novel/novel')
  const [late, next] = [holdNextReply(), holdNextReply()]
  const lost = serviceClient.post(`${API_BASE}/novel.php?action=publish`)
  await vi.waitFor(() => expect(loadingTitle.value).toBe('提交中，请稍候...'))
  await navigateBack()
  expect(loadingTitle.value).toBeUndefined()

  const call = serviceClient.post(`${API_BASE}/novel.php?action=save_outline`)
  await vi.waitFor(() => expect(loadingTitle.value).toBe('保存中，请稍候...'))
  late(reply(200))
  await lost
  expect(loadingTitle.value).toBe('保存中，请稍候...')
  next(reply(200))
  await call
  expect(loadingTitle.value).toBeUndefined()
})
