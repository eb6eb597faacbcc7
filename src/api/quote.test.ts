import { beforeEach, expect, test, vi } from 'vitest'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import { request, type HttpReply } from '@/platform/http'
import { setStorage } from '@/platform/storage'
import { networkText } from './failure-keywords'
import { API_BASE } from './origin'
import { confirmGenerationQuote } from './quote'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

const network = vi.mocked(request)
const price = { title: '生成故事背景', variable: false, words: 500, balance: 12000, proof: 'a+b/c=%2F' }
const reply = (data: unknown, status = 200): HttpReply => ({ status, headers: {}, data })
const background = `${API_BASE}/novel.php?action=generate_background`

/** Taps a button of the price dialog as soon as it opens, and returns the texts of the dialog. */
async function answerPriceDialog(confirm: boolean) {
  await vi.waitFor(() => expect(dialogQueue).toHaveLength(1))
  const dialog = dialogQueue[0] as unknown as QueuedModal
  dialog.answer({ confirm, cancel: !confirm })
  return dialog.options
}

beforeEach(() => {
  localStorage.clear()
  network.mockReset().mockResolvedValue(reply({ code: 200, data: price }))
})

test('after the user agrees to the price of a request, the request is sent with the same data and the proof that the service sent with the price', async () => {
  setStorage('token', 'a&amp;b')
  const sent = confirmGenerationQuote(`${background}&stream=1&token=x`, { novel_id: 3, idea: '雨' })
  const dialog = await answerPriceDialog(true)
  const { url, data, headers, timeout } = network.mock.lastCall![0]
  expect({ url, data, headers, timeout }).toEqual({
    url: `${API_BASE}/writing_legacy_quote.php`,
    data: {
      file: 'novel.php',
      action: 'generate_background',
      stream: true,
      body: '{"novel_id":3,"idea":"雨"}',
    },
    headers: { 'Content-Type': 'application/json', Authorization: 'Bearer a&amp;b' },
    timeout: 12_000,
  })
  expect(dialog).toMatchObject({
    title: '生成故事背景',
    content: '本次配置费用 500 字包。\n当前可用 12000 字包。',
    confirmText: '确认生成',
  })
  expect(await sent).toEqual({
    url: `${background}&stream=1&token=x&writing_client=v2&writing_proof=a+b/c=%2F`,
    data: '{"novel_id":3,"idea":"雨"}',
  })
})

test('if the price of a request is only an estimate, the price dialog says so', async () => {
  network.mockResolvedValue(reply({ code: 200, data: { ...price, variable: true, words: 3000, proof: '' } }))
  const sent = confirmGenerationQuote(background)
  const { content } = await answerPriceDialog(true)
  expect(content).toBe('预计先核对或预扣 3000 字包，最终按原有规则结算。\n当前可用 12000 字包。')
  expect(await sent).toEqual({ url: background, data: '{}' })
})

test('if a request costs 0 credits and the service does not send the balance, the price dialog shows only the price', async () => {
  network.mockResolvedValue(reply({ code: 200, data: { ...price, words: 0, balance: null } }))
  const sent = confirmGenerationQuote(background)
  expect((await answerPriceDialog(true)).content).toBe('本次配置费用 0 字包。')
  await sent
})

test('a paid request is not sent if the user declines its price', async () => {
  const sent = confirmGenerationQuote(background, '{}')
  const refused = expect(sent).rejects.toThrow('已取消生成')
  await answerPriceDialog(false)
  await refused
})

test('a paid request is not sent if the user leaves the page before agreeing to its price', async () => {
  let isWanted = false
  const ask = () =>
    expect(confirmGenerationQuote(background, {}, () => isWanted)).rejects.toThrow('已取消生成')
  await ask()
  expect(dialogQueue).toHaveLength(0)
  isWanted = true
  const refused = ask()
  await vi.waitFor(() => expect(dialogQueue).toHaveLength(1))
  isWanted = false
  await answerPriceDialog(true)
  await refused
})

test.each([
  ['a timeout', () => Promise.reject(new Error('request:fail timeout')), '无法获取本次报价'],
  ['a refusal', async () => reply({ code: 402, msg: '字数不足' }), '字数不足'],
  [
    'a refusal with an HTTP error status',
    async () => reply({ code: 200, msg: '请先登录', data: price }, 401),
    '请先登录',
  ],
  ['an error page', async () => reply('<h1>502</h1>', 502), '无法获取本次报价'],
  ['a reply without a price', async () => reply({ code: 200, msg: '操作成功' }), '无法获取本次报价'],
  [
    'a reply with an empty list instead of a price',
    async () => reply({ code: 200, data: [] }),
    '无法获取本次报价',
  ],
])(
  'no price dialog opens and the paid request is not sent if loading its price ends with %s',
  async (_, result, message) => {
    network.mockImplementation(result)
    await expect(confirmGenerationQuote(background, {})).rejects.toThrow(message)
    expect(dialogQueue).toHaveLength(0)
  },
)

test('if the price of a request cannot be loaded because the user is offline, the message is about the network, not the price', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
  network.mockRejectedValueOnce(new Error('request:fail'))
  await expect(confirmGenerationQuote(background, {})).rejects.toThrow(networkText)
})

const cover = `${API_BASE}/generate_cover.php`
test.each([
  ['the app shows the price before AI writes a story background', background, {}, 'generate_background'],
  ['the app shows the price before AI draws a cover', cover, { action: 'ai_generate' }, 'ai_generate'],
  [
    'the app shows the price before AI draws a cover, even if the address of the request says that a cover is uploaded',
    `${cover}?action=upload`,
    '{"action":"ai_generate"}',
    'ai_generate',
  ],
  [
    'no price is shown for a plain cover, which AI does not draw',
    cover,
    { action: 'default_generate' },
    null,
  ],
  [
    'no price is shown for a cover if the action `ai_generate` is only in the address of the request, not in its data',
    `${cover}?action=ai_generate`,
    {},
    null,
  ],
  ['no price is shown for a cover if the body of the request is not JSON', cover, 'action=ai_generate', null],
  ['no price is shown for a request that uploads a form', background, new FormData(), null],
  ['no price is shown if the user has already agreed to it', `${background}&writing_proof=1`, {}, null],
  [
    'no price is shown for an unknown action, even if its name begins like that of a paid one',
    `${API_BASE}/novel.php?action=generate_background2`,
    {},
    null,
  ],
  [
    'no price is shown if the name of a paid action is in another parameter than `action` (?reaction=generate_background)',
    `${API_BASE}/novel.php?reaction=generate_background`,
    {},
    null,
  ],
  ['no price is shown for creating a novel, which is free', `${API_BASE}/novel.php?action=create`, {}, null],
  [
    'no price is shown for a request to another server',
    'https://elsewhere.example/api/novel.php?action=generate_background',
    {},
    null,
  ],
])('%s', async (_, url, data, action) => {
  const sent = confirmGenerationQuote(url, data)
  if (action) {
    await answerPriceDialog(true)
    expect(network.mock.lastCall![0].data).toMatchObject({ action })
  } else {
    expect(await sent).toEqual({ url, data })
    expect(network).not.toHaveBeenCalled()
  }
})
