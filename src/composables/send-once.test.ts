import { expect, it, vi } from 'vitest'
import { createApiError } from '@/api/request-client'
import { createOnceSender } from './send-once'

const busy = createApiError({ message: '服务器繁忙', code: 500, response: { status: 500 } })

it.each<[string, () => Promise<any>]>([
  ['an error page', async () => '<html>'],
  ['a server error', () => Promise.reject(busy)],
])(
  'an entry that the service has created, although its reply was %s, is not created again by a retry',
  async (_, answer) => {
    const send = vi.fn(answer)
    const loadRows = vi.fn(async () => ({ code: 200, list: [{ id: 7 }] }))
    const create = createOnceSender({
      send,
      existingRows: () => [],
      loadRows,
      isCreatedFrom: () => true,
      confirmsCreation: () => true,
    })
    loadRows.mockRejectedValueOnce(new Error())
    await create({ text: '早' }).catch(() => {})
    expect(await create({ text: '早' })).toMatchObject({ data: { id: 7 } })
    expect(send).toHaveBeenCalledTimes(1)
  },
)
