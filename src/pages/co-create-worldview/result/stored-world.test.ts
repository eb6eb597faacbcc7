import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { newPlan } from '../plan'
import { loadStoredWorld } from './stored-world'

vi.mock('@/api', () => ({ api: { getWorldviewDetail: vi.fn() } }))

const description = '潮水退去的那一天，灯先灭了。'

it.each<[string, ApiReply, object | undefined]>([
  ['is returned if the service has it', { code: 200, data: { description } }, { description }],
  ['is also read from a reply without a data field', { code: 200, description }, { description }],
  ['is empty if the world does not exist', { code: 404, msg: '世界不存在' }, {}],
  ['fails to load if the service replies that it is busy', { code: 500, msg: '服务器繁忙' }, undefined],
])('the stored text of a world %s', async (_, reply, found) => {
  vi.mocked(api.getWorldviewDetail).mockResolvedValue(reply)
  const stored = await loadStoredWorld(newPlan()).catch(() => undefined)
  expect(stored && { description: stored.description }).toEqual(found)
})
