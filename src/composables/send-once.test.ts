import { expect, it, vi } from 'vitest'
import { sendOnce } from './send-once'

it('sends nothing twice that an error page has answered, even where no clear yes is needed', async () => {
  const send = vi.fn(async () => '<html>' as never)
  const load = vi.fn(async () => ({ code: 200, data: [{ id: 7 }] }))
  const create = sendOnce({ send, before: () => [], load, isFrom: () => true, isCreated: () => true })
  load.mockRejectedValueOnce(new Error())
  await create({ text: '早' })
  expect(await create({ text: '早' })).toMatchObject({ data: { id: 7 } })
  expect(send).toHaveBeenCalledTimes(1)
})
