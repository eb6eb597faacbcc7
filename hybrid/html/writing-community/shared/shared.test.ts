import { afterEach, expect, it, vi } from 'vitest'
import { writingMuteMessage } from './mutes'
import { threadsOf } from './threads'

afterEach(() => vi.useRealTimers())

it('replies to replies appear in the thread of the first comment, each with the name of the user it replies to', () => {
  const replies = [
    { id: 1, parent_id: 0, author: '青梧' },
    { id: 2, parent_id: 0 },
    { id: 3, parent_id: '1', author: '南柯' },
    { id: 4, parent_id: 3 },
    { id: 5, parent_id: 6 },
    { id: 6, parent_id: 2 },
  ].map((reply) => ({ ...reply, body: '' }))
  const shown = threadsOf(replies).map(({ comment, replies }) => [
    comment.id,
    ...replies.map(({ id, replyingTo: recipientName }) => [id, recipientName]),
  ])
  expect(shown).toEqual([[1, [3, '青梧'], [4, '南柯']], [2, [6, '墨友']], [5]])
})

it.each([
  ['no message appears if the user is not banned', null, ''],
  [
    'a ban for which the service gives no reason is ignored',
    { reason: '', expires_at: '2030-01-01 00:00:00' },
    '',
  ],
  ['a ban without an end is shown with its reason', { reason: '刷屏' }, '暂时无法发表评论或回复。原因：刷屏'],
  [
    'a ban that has just expired is no longer shown',
    { reason: '刷屏', expires_at: '2026-12-24 08:00:00' },
    '',
  ],
  [
    'a ban that lasts one more minute is shown with its reason and its end',
    { reason: '刷屏', expires_at: '2026-12-24 08:01:00' },
    '暂时无法发表评论或回复。原因：刷屏。解禁时间：2026-12-24 08:01（北京时间）',
  ],
  [
    'a ban that the service calls permanent is shown as permanent',
    { reason: '刷屏', expires_at: '永久' },
    '暂时无法发表评论或回复。原因：刷屏。解禁时间：永久（北京时间）',
  ],
])('when a user wants to comment, %s', (_, restriction, text) => {
  vi.useFakeTimers({ now: Date.parse('2026-12-24T00:00:00Z') })
  expect(writingMuteMessage(restriction, 'comment')).toBe(text)
})
