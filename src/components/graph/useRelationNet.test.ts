import { effectScope, type EffectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { onShow } from '@/platform/page-hooks'
import { setStorage } from '@/platform/storage'
import { useRelationNet, type RelationNet } from './useRelationNet'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn(), onShow: vi.fn() }))

const reply = (...relationships: object[]): ApiReply => ({ code: 200, data: { relationships } })
const mentor = { from: 1, to: 2, relationship: '师徒' }
const newest = reply(mentor, { from: 1, to: 3, relationship: '旧识' })

const loadSlowly = () => new Promise<ApiReply>((resolve) => setTimeout(resolve, 20, newest))

it.each<[string, () => Promise<ApiReply>, (net: RelationNet, page: EffectScope) => void]>([
  ['could not be loaded', async () => Promise.reject(new Error('offline')), () => {}],
  ['are still loading', loadSlowly, () => {}],
  ['are still loading when the user leaves the page', loadSlowly, (_, page) => page.stop()],
  ['are loaded once more when the user returns to the page', loadSlowly, (net) => void net.reload()],
])('saving relations does not delete new ones of the service that %s', async (_, reload, duringSave) => {
  const load = vi.fn(loadSlowly)
  const save = vi.fn(async () => ({ code: 200 }))
  const page = effectScope()
  const net = page.run(() => useRelationNet({ id: '1', load, save, failedText: '加载失败' }))!
  load.mockResolvedValueOnce(reply(mentor))
  await net.reload()

  load.mockImplementationOnce(reload)
  void net.reload()
  net.relations.rows.value[0]!.relationship = '父子'
  const isSaved = net.saveAndReport({ refusalText: '保存失败' })
  duringSave(net, page)
  expect(await isSaved).toBe(true)
  expect(save).toHaveBeenCalledWith([
    expect.objectContaining({ to_id: 2, relation: '父子' }),
    expect.objectContaining({ to_id: 3, relation: '旧识' }),
  ])
})

it('saving relations does not wait for those that are loaded when the user returns, and a late reply does not remove a new relation', async () => {
  const load = vi.fn(async () => reply(mentor))
  const save = vi.fn(async () => ({ code: 200 }))
  const net = effectScope().run(() => useRelationNet({ id: '2', load, save, failedText: '加载失败' }))!
  await net.reload()
  setStorage('token', 'secret')
  let sendReply!: (late: ApiReply) => void
  load.mockReturnValueOnce(new Promise((resolve) => (sendReply = resolve)))
  const reloaded = vi.mocked(onShow).mock.lastCall![0]()
  net.relations.add({ source: 1, target: 3, relationship: '旧识', description: '', directional: false })
  expect(await net.saveAndReport({ refusalText: '保存失败' })).toBe(true)
  await vi.waitFor(() => expect(net.saving.value).toBe(false))
  sendReply(reply(mentor))
  await reloaded
  expect(net.relations.rows.value).toMatchObject([{ relationship: '师徒' }, { relationship: '旧识' }])
})
