import { expect, it, vi } from 'vitest'
import { failureOf } from '@/api/request-client'
import { sendOnce } from './send-once'

const busy = failureOf({ message: '服务器繁忙', code: 500, response: { status: 500 } })

it.each<[string, () => Promise<any>]>([
  ['an error page has answered, even where no clear yes is needed', async () => '<html>'],
  ['a service that failed has stored before', () => Promise.reject(busy)],
])('sends nothing twice that %s', async (_, answer) => {
  const send = vi.fn(answer)
  const load = vi.fn(async () => ({ code: 200, list: [{ id: 7 }] }))
  const create = sendOnce({ send, before: () => [], load, isFrom: () => true, isCreated: () => true })
  load.mockRejectedValueOnce(new Error())
  await create({ text: '早' }).catch(() => {})
  expect(await create({ text: '早' })).toMatchObject({ data: { id: 7 } })
  expect(send).toHaveBeenCalledTimes(1)
})
