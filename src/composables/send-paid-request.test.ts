import { beforeEach, expect, it, vi } from 'vitest'
import { maybeChargedText, networkText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { sendPaidRequest } from './send-paid-request'
import type { PaidRequest } from './create-paid-request'

const cover: ApiReply = { code: 200, data: { url: '/1.png' } }
const refusal: ApiReply = { code: 402, msg: '字数不足' }
const noReply = createApiError({ message: 'HTTP 504', isReplyLost: true })

/** Requests a novel's cover. `outcome` is the reply. If `agrees` is false, the user declines the price. */
function coverRequest(
  outcome: ApiReply | Error,
  { agrees = true, findResult = undefined as any, isSlow = false, snapshot = undefined as any } = {},
) {
  const send = vi.fn(async (paidRequest: PaidRequest) => {
    if (!agrees) throw new Error('已取消生成')
    paidRequest.markSent()
    if (outcome instanceof Error) throw outcome
    return outcome
  })
  /** Resolves with the reply or with the text of the error. */
  const submit = (subject = 1) =>
    sendPaidRequest({
      kind: 'cover',
      subject,
      isWanted: () => true,
      send,
      findResult,
      isSlow,
      snapshot,
    }).then(
      (reply) => reply,
      (failure) => failure.message,
    )
  return { send, submit }
}
const sendWithoutReply = () => coverRequest(noReply).submit()

async function answerDialog(confirm: boolean) {
  await vi.waitFor(() => expect(dialogQueue).toHaveLength(1))
  ;(dialogQueue[0] as unknown as QueuedModal).answer({ confirm, cancel: !confirm })
}

/**
 * Whether the user is asked before a request is sent, because an earlier request for the same cover may still be
 * running.
 */
async function needsConsent(subject?: number) {
  const ended = vi.fn()
  const request = coverRequest(cover).submit(subject).then(ended)
  await vi.waitFor(() => expect(dialogQueue.length || ended.mock.lastCall).toBeTruthy())
  const isAsked = dialogQueue.length > 0
  if (isAsked) await answerDialog(false)
  await request
  return isAsked
}

beforeEach(() => {
  localStorage.clear()
  setStorage('user', { id: 1 })
  vi.restoreAllMocks()
})

it('after a lost reply to a paid request, the user is warned, and asked before the request is sent again', async () => {
  expect(await sendWithoutReply()).toBe(maybeChargedText)
  const { send, submit } = coverRequest(cover)
  const waits = submit()
  await answerDialog(false)
  expect(await waits).toBe('已取消生成')
  expect(send).not.toHaveBeenCalled()

  const pays = submit()
  await answerDialog(true)
  expect(await pays).toEqual(cover)
  expect(await submit()).toEqual(cover)
})

it.each<[string, () => unknown]>([
  ['the service refuses the retry', () => coverRequest(refusal).submit()],
  ['the user declines the price of the retry', () => coverRequest(cover, { agrees: false }).submit()],
])('a paid request without a reply stays pending if %s', async (_, next) => {
  await sendWithoutReply()
  const second = next()
  await answerDialog(true)
  await second
  expect(await needsConsent()).toBe(true)
})

it('a paid result that arrived after its page was closed is found when the user requests it again', async () => {
  const send = async (paidRequest: PaidRequest) => (paidRequest.markSent(), cover)
  const findResult = vi.fn(async () => cover)
  const submit = (canShow: boolean) =>
    sendPaidRequest({
      kind: 'cover',
      subject: 1,
      isWanted: () => true,
      canShowResult: () => canShow,
      send,
      findResult,
    })
  await submit(false)
  await submit(true)
  expect(findResult).toHaveBeenCalledOnce()
  await submit(true)
  await submit(true)
  expect(findResult).toHaveBeenCalledOnce()
})

it('if the reply to a paid request was lost more than half an hour ago, the user can send it again without being asked', async () => {
  await sendWithoutReply()
  expect(await needsConsent(2)).toBe(false)
  setStorage('user', { id: 2 })
  expect(await needsConsent()).toBe(false)
  setStorage('user', { id: 1 })
  expect(await needsConsent()).toBe(true)
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 60_000)
  expect(await needsConsent()).toBe(false)
})

it('when a pending paid request expires, a newer one stays pending', async () => {
  await sendWithoutReply()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * 24 * 3_600_000)
  await sendWithoutReply()
  expect(await needsConsent()).toBe(true)
})

it('a user who is offline sees a network error, and can retry a paid request without being asked for consent', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  expect(await sendWithoutReply()).toBe(networkText)
  expect(await coverRequest(cover).submit()).toEqual(cover)
})

it('if the reply to a paid request was lost, its result is found before the user pays again, even a day later', async () => {
  const findResult = vi.fn().mockResolvedValue(undefined)
  expect(await coverRequest(noReply, { findResult }).submit()).toBe(maybeChargedText)
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 24 * 3_600_000)
  findResult.mockResolvedValue(cover)
  const { send, submit } = coverRequest(cover, { findResult })
  expect(await submit()).toEqual(cover)
  expect(send).not.toHaveBeenCalled()
  // The result of the first request was found, so no request is pending any more. The next `submit` sends a new
  // request and does not return the first result again.
  expect(await submit()).toEqual(cover)
  expect(send).toHaveBeenCalled()
})

const failed = (message: string) => createApiError({ message, code: 500, response: { status: 500 } })
const busy = failed('服务器繁忙')
const nothing = async () => undefined

it.each<[string, string, Parameters<typeof coverRequest>[1], boolean]>([
  [
    'must be confirmed by the user if the error message warns of a double charge',
    '服务器繁忙，如已扣费请勿重复购买',
    {},
    true,
  ],
  [
    'must be confirmed by the user if the service may still be working on the first request',
    '服务器繁忙',
    { findResult: nothing, isSlow: true },
    true,
  ],
  [
    'must be confirmed by the user if the app cannot look for the result of the first request',
    '服务器繁忙',
    {},
    true,
  ],
  [
    'must be confirmed by the user if the app cannot tell a result of the first request from older results',
    '服务器繁忙',
    { findResult: nothing, snapshot: () => undefined },
    true,
  ],
  [
    'is sent without a question if the error message says that the user has too few credits',
    '字数不足，请购买字包',
    {},
    false,
  ],
  [
    'is sent without a question if the error message says that the user has no credits left',
    '字包已用完，请先充值',
    {},
    false,
  ],
  [
    'is sent without a question if the error message says that the membership has expired',
    '会员已过期',
    {},
    false,
  ],
  [
    'is sent without a question if the error message says that the text is forbidden',
    '内容包含敏感信息',
    {},
    false,
  ],
])('after a paid request has failed with an error message, a retry %s', async (_, message, how, isAsked) => {
  expect(await coverRequest(failed(message), how).submit()).toBe(message)
  expect(await needsConsent()).toBe(isAsked)
})

it('after a server error, a retry of a paid request starts at once if the service has created no result', async () => {
  const findResult = vi.fn().mockResolvedValueOnce(cover).mockResolvedValueOnce(undefined)
  const { submit } = coverRequest(busy, { findResult })
  expect(await submit()).toEqual(cover)
  expect(await coverRequest(failed('会员服务繁忙'), { findResult: async () => cover }).submit()).toEqual(
    cover,
  )
  expect(await submit()).toBe('服务器繁忙')
  expect(await needsConsent()).toBe(false)
  findResult.mockRejectedValue(new Error())
  expect(await submit()).toBe(maybeChargedText)
  expect(await needsConsent()).toBe(true)
})

it('a reply to a paid request counts for the user who sent it, even if another user has signed in meanwhile', async () => {
  let reply!: (reply: ApiReply) => void
  const late = sendPaidRequest({
    kind: 'cover',
    subject: 1,
    isWanted: () => false,
    send(paidRequest) {
      paidRequest.markSent()
      return new Promise<ApiReply>((resolve) => (reply = resolve))
    },
  })
  await vi.waitFor(() => expect(reply).toBeDefined())
  setStorage('user', { id: 2 })
  reply(cover)
  await late
  setStorage('user', { id: 1 })
  expect(await coverRequest(cover).submit()).toEqual(cover)
})

it.each([
  [
    'is empty but a retry is free, the user sees a network error, not a warning about lost credits',
    () => null,
    true,
    networkText,
  ],
  [
    'is lost and the user declines the result that the app then finds, the request counts as cancelled',
    () => Promise.reject(noReply),
    false,
    '已取消生成',
  ],
])('when the reply to a paid request %s', async (_, ask, isRetryFree, told) => {
  const findResult = () => Promise.reject(new Error('已取消生成'))
  const asked = sendPaidRequest({
    kind: 'text',
    subject: 1,
    isWanted: () => true,
    isRetryFree,
    send: async (paidRequest) => (isRetryFree || paidRequest.markSent(), ask() as Promise<ApiReply>),
    findResult,
  })
  await expect(asked).rejects.toMatchObject({ message: told })
})

it('a paid request is sent even if the storage of the device is full', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  expect(await coverRequest(cover).submit()).toEqual(cover)
})
