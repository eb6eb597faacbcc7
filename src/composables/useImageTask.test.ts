import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { imageIn, lookAtImageTask, submitImageTask } from './useImageTask'

vi.mock('@/api', () => ({ api: { checkImageTaskStatusApi: vi.fn(), submitImageTaskApi: vi.fn() } }))

test.each<[string, object, object | undefined, number?]>([
  ['is being drawn', { status: 1 }, undefined],
  ['is done, said as text', { status: '2' }, { ok: true }],
  ['has failed for a reason', { status: 3, error: '', msg: '画师不在' }, { ok: false, error: '画师不在' }],
  ['has failed for none', { status: '3' }, { ok: false, error: '' }],
  ['is known no more', { status: 1 }, { ok: false, isGone: true }, 404],
])('a picture %s', async (_name, data, outcome, code = 200) => {
  vi.mocked(api.checkImageTaskStatusApi).mockResolvedValue({ code, data })
  const found = await lookAtImageTask(1)
  if (outcome) expect(found).toMatchObject(outcome)
  else expect(found).toBeUndefined()
})

test('the address of a picture goes by several names', () => {
  expect(imageIn({ image_url: '/a.png', map_url: '/b.png' })).toBe('/a.png')
  expect(imageIn({ map_url: '/b.png', result_image_url: '' })).toBe('/b.png')
  expect(imageIn({})).toBe('')
})

test.each<[string, () => Promise<any>, string]>([
  ['refused', async () => ({ code: 400, message: '字数不足' }), '字数不足'],
  ['accepted without a task', async () => ({ code: 200, msg: '操作成功' }), '提交失败'],
  ['unreached', () => Promise.reject({ message: 'request:fail' }), '提交失败'],
])('a picture that cannot begin: %s', async (_name, answer, reason) => {
  const params = { action: 'generate_map', worldview_id: 7, map_style: 1 }
  vi.mocked(api.submitImageTaskApi).mockImplementation(answer)
  await expect(submitImageTask({ type: 'map', params }, () => true)).rejects.toThrow(reason)
})
