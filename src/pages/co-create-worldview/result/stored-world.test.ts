import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { newPlan } from '../plan'
import { loadStoredWorld } from './stored-world'

vi.mock('@/api', () => ({ api: { getWorldviewDetail: vi.fn() } }))

const description = '潮水退去的那一天，灯先灭了。'

it.each<[string, ApiReply, object | undefined]>([
  [
    'the text is loaded from the world that the service has stored',
    { code: 200, data: { description } },
    { description },
  ],
  [
    'the text is also found if the service sends it without a data field around it',
    { code: 200, description },
    { description },
  ],
  ['no text is found if the world no longer exists', { code: 404, msg: '世界不存在' }, {}],
  ['looking for the text fails if the service is busy', { code: 500, msg: '服务器繁忙' }, undefined],
])('after the reply with the generated text of a world was lost, %s', async (_, reply, found) => {
  vi.mocked(api.getWorldviewDetail).mockResolvedValue(reply)
  const stored = await loadStoredWorld(newPlan()).catch(() => undefined)
  expect(stored && { description: stored.description }).toEqual(found)
})
