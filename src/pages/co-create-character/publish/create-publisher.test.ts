import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { createPublisher } from './create-publisher'

vi.mock('@/api', () => ({ api: { getCharacterDetail: vi.fn(), publishCharacter: vi.fn() } }))

const lost = Object.assign(new Error('HTTP 504'), { isReplyLost: true })
/** Some replies contain the character next to `code`, and not in `data`. */
const shown = { code: 200, character: { id: 7, publish_type: 'private' } }

test.each([
  [
    'the app reports success if the service did not know the character before, but knows it now',
    { code: 404, msg: '角色不存在' },
    'published',
  ],
  [
    'the app reports no success if the character was already private before, since this proves nothing',
    shown,
    'unknown',
  ],
])(
  'if the reply is lost when the user publishes a character as private, %s',
  async (_name, draft, outcome) => {
    vi.mocked(api.getCharacterDetail).mockResolvedValueOnce(draft).mockResolvedValue(shown)
    vi.mocked(api.publishCharacter).mockRejectedValue(lost)
    const publish = createPublisher(7)
    await new Promise((resolve) => setTimeout(resolve))
    const sent = publish({ character_id: 7, publish_type: 'private' })
    expect(
      await sent.then(
        () => 'published',
        () => 'unknown',
      ),
    ).toBe(outcome)
  },
)
