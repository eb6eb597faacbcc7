import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { publishOnce } from './publish-once'

vi.mock('@/api', () => ({ api: { getCharacterDetail: vi.fn(), publishCharacter: vi.fn() } }))

const lost = Object.assign(new Error('HTTP 504'), { isReplyLost: true })
/** Some replies contain the character next to `code`, and not in `data`. */
const shown = { code: 200, character: { id: 7, publish_type: 'private' } }

test.each([
  ['was not found before the request counts as published', { code: 404, msg: '角色不存在' }, 'published'],
  ['was private before the request may still be a draft', shown, 'unknown'],
])('after a lost reply, a character that %s', async (_name, draft, outcome) => {
  vi.mocked(api.getCharacterDetail).mockResolvedValueOnce(draft).mockResolvedValue(shown)
  vi.mocked(api.publishCharacter).mockRejectedValue(lost)
  const publish = publishOnce(7)
  await new Promise((resolve) => setTimeout(resolve))
  const sent = publish({ character_id: 7, publish_type: 'private' })
  expect(
    await sent.then(
      () => 'published',
      () => 'unknown',
    ),
  ).toBe(outcome)
})
