import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { newPlan } from '../plan'
import { loadStoredWorld } from './stored-world'

vi.mock('@/api', () => ({ api: { getWorldviewDetail: vi.fn() } }))

const description = '潮水退去的那一天，灯先灭了。'

it.each<[string, ApiReply, object | undefined]>([
  ['has it', { code: 200, data: { description } }, { description }],
  ['tells it beside the verdict', { code: 200, description }, { description }],
  ['has none', { code: 404, msg: '世界不存在' }, {}],
  ['does not say', { code: 500, msg: '服务器繁忙' }, undefined],
])('a text that was paid for is looked for where the service %s', async (_, reply, found) => {
  vi.mocked(api.getWorldviewDetail).mockResolvedValue(reply)
  const stored = await loadStoredWorld(newPlan()).catch(() => undefined)
  expect(stored && { description: stored.description }).toEqual(found)
})
