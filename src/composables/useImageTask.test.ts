import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { imageUrlIn, checkImageTask, submitImageTask } from './useImageTask'

vi.mock('@/api', () => ({ api: { checkImageTaskStatusApi: vi.fn(), submitImageTaskApi: vi.fn() } }))

test.each<[string, object, object | undefined, number?]>([
  ['is still being drawn', { status: 1 }, undefined],
  ['is finished, even if the status is sent as text', { status: '2' }, { ok: true }],
  ['has failed with a reason', { status: 3, error: '', msg: '画师不在' }, { ok: false, error: '画师不在' }],
  ['has failed without a reason', { status: '3' }, { ok: false, error: '' }],
  ['has expired', { status: 1 }, { ok: false, isGone: true }, 404],
])('`checkImageTask` recognises an image that %s', async (_name, data, outcome, code = 200) => {
  vi.mocked(api.checkImageTaskStatusApi).mockResolvedValue({ code, data })
  const found = await checkImageTask(1)
  if (outcome) expect(found).toMatchObject(outcome)
  else expect(found).toBeUndefined()
})

test('the address of an image is found in each field that may contain it', () => {
  expect(imageUrlIn({ image_url: '/a.png', map_url: '/b.png' })).toBe('/a.png')
  expect(imageUrlIn({ map_url: '/b.png', result_image_url: '' })).toBe('/b.png')
  expect(imageUrlIn({})).toBe('')
})

test.each<[string, () => Promise<any>, string]>([
  ['refuses the request', async () => ({ code: 400, message: '字数不足' }), '字数不足'],
  ['accepts the request without sending a task id', async () => ({ code: 200, msg: '操作成功' }), '提交失败'],
  ['cannot be reached', () => Promise.reject({ message: 'request:fail' }), '提交失败'],
])('requesting an image fails with a message if the service %s', async (_name, answer, reason) => {
  const params = { action: 'generate_map', worldview_id: 7, map_style: 1 }
  vi.mocked(api.submitImageTaskApi).mockImplementation(answer)
  await expect(submitImageTask({ type: 'map', params }, () => true)).rejects.toThrow(reason)
})
