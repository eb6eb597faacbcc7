import { expect, it, vi } from 'vitest'
import { createApiError } from '@/api/request-client'
import { showConfirm } from '@/shell/dialogs'
import { createOnceSender } from './send-once'

vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn() }))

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

const [notLoaded, noRows] = [null, []]
const [loaded, refused] = [{ code: 200, list: [] }, { code: 403 }]
it.each([
  ['without asking if the list does not contain the entry', true, noRows, loaded, 0],
  ['only if the user agrees, because the entries before it are unknown', true, notLoaded, loaded, 1],
  ['only if the user agrees, because the list is refused', true, noRows, refused, 1],
  ['without asking if the phone was offline, where nothing can be sent', false, notLoaded, loaded, 0],
])(
  'an entry whose reply was lost is sent again %s',
  async (_, isOnline, existingRows, list, questionCount) => {
    const send = vi.fn(() => Promise.reject(createApiError({ message: '网络异常', isReplyLost: true })))
    const create = createOnceSender({
      send,
      existingRows: () => existingRows,
      loadRows: async () => list,
      isCreatedFrom: () => true,
    })
    const createAgain = () => create({ text: '早' }).catch(({ message }) => message)
    vi.mocked(showConfirm).mockReset().mockResolvedValueOnce(false).mockResolvedValue(true)
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline)

    await createAgain()
    if (questionCount) expect(await createAgain()).toBe('已取消生成')
    expect(send).toHaveBeenCalledTimes(1)
    await createAgain()
    expect(send).toHaveBeenCalledTimes(2)
    expect(showConfirm).toHaveBeenCalledTimes(questionCount * 2)
  },
)

it.each([
  ['also if the entries before it are unknown', notLoaded],
  ['if the entries before it are known', noRows],
])('without a connection, a retry reports this instead of asking the user, %s', async (_, existingRows) => {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true)
  const create = createOnceSender({
    send: () => Promise.reject(createApiError({ message: '网络异常', isReplyLost: true })),
    existingRows: () => existingRows,
    loadRows: () => Promise.reject(createApiError({ message: '网络异常' })),
    isCreatedFrom: () => true,
  })
  await create({ text: '早' }).catch(() => {})
  vi.mocked(showConfirm).mockReset()
  online.mockReturnValue(false)
  await expect(create({ text: '早' })).rejects.toThrow('网络')
  expect(showConfirm).not.toHaveBeenCalled()
})
