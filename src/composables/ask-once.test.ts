import { beforeEach, expect, it, vi } from 'vitest'
import { maybePaidText, networkText } from '@/api/failure-words'
import type { ApiReply } from '@/api/records/reply'
import { failureOf } from '@/api/request-client'
import { openDialogs, type OpenModal } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { askOnce } from './ask-once'
import type { PaidOrder } from './paid-order'

const cover: ApiReply = { code: 200, data: { url: '/1.png' } }
const refusal: ApiReply = { code: 402, msg: '字数不足' }
const silence = failureOf({ message: 'HTTP 504', isUnanswered: true })

/** The service as a novel's cover is asked of it: `outcome` is what the order comes to, `agrees` what its price does. */
function service(
  outcome: ApiReply | Error,
  { agrees = true, find = undefined as any, isSlow = false, known = undefined as any } = {},
) {
  const ask = vi.fn(async (order: PaidOrder) => {
    if (!agrees) throw new Error('已取消生成')
    order.leaves()
    if (outcome instanceof Error) throw outcome
    return outcome
  })
  const order = (subject = 1) =>
    askOnce({ kind: 'cover', subject, isWanted: () => true, ask, find, isSlow, known }).then(
      (reply) => reply,
      (failure) => failure.message,
    )
  return { ask, order }
}
const lose = () => service(silence).order()

async function answer(confirm: boolean) {
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  ;(openDialogs[0] as unknown as OpenModal).answer({ confirm, cancel: !confirm })
}

async function asksFirst(subject?: number) {
  const ended = vi.fn()
  const order = service(cover).order(subject).then(ended)
  await vi.waitFor(() => expect(openDialogs.length || ended.mock.lastCall).toBeTruthy())
  const isAsked = openDialogs.length > 0
  if (isAsked) await answer(false)
  await order
  return isAsked
}

beforeEach(() => {
  localStorage.clear()
  setStorage('user', { id: 1 })
  vi.restoreAllMocks()
})

it('what was not answered is told so, and asked about before it is ordered again', async () => {
  expect(await lose()).toBe(maybePaidText)
  const { ask, order } = service(cover)
  const waits = order()
  await answer(false)
  expect(await waits).toBe('已取消生成')
  expect(ask).not.toHaveBeenCalled()

  const pays = order()
  await answer(true)
  expect(await pays).toEqual(cover)
  expect(await order()).toEqual(cover)
})

it.each<[string, () => unknown]>([
  ['refused', () => service(refusal).order()],
  ['declined for its price', () => service(cover, { agrees: false }).order()],
])('a second order that is %s says nothing of the first', async (_, next) => {
  await lose()
  const second = next()
  await answer(true)
  await second
  expect(await asksFirst()).toBe(true)
})

it('a yes that comes to a closed page is found by the next one, as after a lost answer', async () => {
  const ask = async (order: PaidOrder) => (order.leaves(), cover)
  const find = vi.fn(async () => cover)
  const order = (isHeard: boolean) =>
    askOnce({ kind: 'cover', subject: 1, isWanted: () => true, isHeard: () => isHeard, ask, find })
  await order(false)
  await order(true)
  expect(find).toHaveBeenCalledOnce()
  await order(true)
  await order(true)
  expect(find).toHaveBeenCalledOnce()
})

it('only the same order of the same user is asked about, for half an hour', async () => {
  await lose()
  expect(await asksFirst(2)).toBe(false)
  setStorage('user', { id: 2 })
  expect(await asksFirst()).toBe(false)
  setStorage('user', { id: 1 })
  expect(await asksFirst()).toBe(true)
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60_000)
  expect(await asksFirst()).toBe(false)
})

it('one that nobody has ever answered takes no later one along when it is forgotten', async () => {
  await lose()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 24 * 3_600_000)
  await lose()
  expect(await asksFirst()).toBe(true)
})

it('an order that never left the phone is told as such, and no later one is asked about', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  expect(await lose()).toBe(networkText)
  expect(await service(cover).order()).toEqual(cover)
})

it('what has come of an order is found before anybody pays again, also after a restart and a day', async () => {
  const find = vi.fn().mockResolvedValue(undefined)
  expect(await service(silence, { find }).order()).toBe(maybePaidText)
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 24 * 3_600_000)
  find.mockResolvedValue(cover)
  const { ask, order } = service(cover, { find })
  expect(await order()).toEqual(cover)
  expect(ask).not.toHaveBeenCalled()
  // Without an open order nobody gets an old result for a new one.
  expect(await order()).toEqual(cover)
  expect(ask).toHaveBeenCalled()
})

const failed = (message: string) => failureOf({ message, code: 500, response: { status: 500 } })
const busy = failed('服务器繁忙')
const nothing = async () => undefined

it.each<[string, string, Parameters<typeof service>[1], boolean]>([
  ['warns of paying twice', '服务器繁忙，如已扣费请勿重复购买', {}, true],
  ['may have begun what takes minutes', '服务器繁忙', { find: nothing, isSlow: true }, true],
  ['may have made what nobody can look for', '服务器繁忙', {}, true],
  ['may have made what nobody can tell', '服务器繁忙', { find: nothing, known: () => undefined }, true],
  ['has taken no words where there are too few', '字数不足，请购买字包', {}, false],
  ['has taken none where there are none left', '字包已用完，请先充值', {}, false],
  ['has taken none from whoever is no member', '会员已过期', {}, false],
  ['has taken none for what it forbids', '内容包含敏感信息', {}, false],
])('a service that has failed %s', async (_, message, how, isAsked) => {
  expect(await service(failed(message), how).order()).toBe(message)
  expect(await asksFirst()).toBe(isAsked)
})

it('a service that has failed is believed where nothing is found, and where it can be asked', async () => {
  const find = vi.fn().mockResolvedValueOnce(cover).mockResolvedValueOnce(undefined)
  const { order } = service(busy, { find })
  expect(await order()).toEqual(cover)
  expect(await service(failed('会员服务繁忙'), { find: async () => cover }).order()).toEqual(cover)
  expect(await order()).toBe('服务器繁忙')
  expect(await asksFirst()).toBe(false)
  find.mockRejectedValue(new Error())
  expect(await order()).toBe(maybePaidText)
  expect(await asksFirst()).toBe(true)
})

it('an answer that comes after another has signed in settles the order of whoever made it', async () => {
  let reply!: (reply: ApiReply) => void
  const late = askOnce({
    kind: 'cover',
    subject: 1,
    isWanted: () => false,
    ask(order) {
      order.leaves()
      return new Promise<ApiReply>((resolve) => (reply = resolve))
    },
  })
  await vi.waitFor(() => expect(reply).toBeDefined())
  setStorage('user', { id: 2 })
  reply(cover)
  await late
  setStorage('user', { id: 1 })
  expect(await service(cover).order()).toEqual(cover)
})

it.each([
  ['an empty answer to what costs nothing more', () => null, true, networkText],
  ['a result that its author declines', () => Promise.reject(silence), false, '已取消生成'],
])('%s is told in its own words', async (_, ask, isSafe, told) => {
  const find = () => Promise.reject(new Error('已取消生成'))
  const asked = askOnce({
    kind: 'text',
    subject: 1,
    isWanted: () => true,
    isSafe,
    ask: async (order) => (isSafe || order.leaves(), ask() as Promise<ApiReply>),
    find,
  })
  await expect(asked).rejects.toMatchObject({ message: told })
})

it('a device without room orders all the same', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  expect(await service(cover).order()).toEqual(cover)
})
