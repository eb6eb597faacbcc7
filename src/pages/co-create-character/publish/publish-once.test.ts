import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { publishOnce } from './publish-once'

vi.mock('@/api', () => ({ api: { getCharacterDetail: vi.fn(), publishCharacter: vi.fn() } }))

const lost = Object.assign(new Error('HTTP 504'), { isReplyLost: true })
/** What a reply says may stand beside its verdict. */
const shown = { code: 200, character: { id: 7, publish_type: 'private' } }

test.each([
  ['nobody could find before', { code: 404, msg: '角色不存在' }, 'published'],
  ['looked the same as a draft', shown, 'unknown'],
])('a lost answer about somebody whom %s', async (_name, draft, outcome) => {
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
