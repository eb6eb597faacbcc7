import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { createPublisher } from './create-publisher'

vi.mock('@/api', () => ({ api: { getCharacterDetail: vi.fn(), publishCharacter: vi.fn() } }))

const lost = Object.assign(new Error('HTTP 504'), { isReplyLost: true })
/** Some replies contain the character next to `code`, and not in `data`. */
const shown = { code: 200, character: { id: 7, publish_type: 'private' } }

test.each([
  [
    'this counts as a success if the service did not know the character before, but now lists it as private',
    { code: 404, msg: '角色不存在' },
    'published',
  ],
  ['no success is reported if the character was already listed as private before', shown, 'unknown'],
])(
  'when the user finishes a character that nobody else can use and the reply is lost, %s',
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
