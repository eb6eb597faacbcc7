import { expect, it } from 'vitest'
import {
  canAnswerHelp,
  helpAnswerCount,
  helpHasReward,
  helpRefundProposed,
  type HelpPostDetail,
} from './help-request'

it.each([
  ['open', 50, 0, 'reward'],
  ['open', '0.00', 0, ''],
  ['proposed', '50', '9', 'reward'],
  ['proposed', 50, 0, 'refund'],
  ['proposed', 50, '0', 'refund'],
  ['proposed', 0, 0, ''],
  ['disputed', 50, 0, 'reward'],
  ['closed', 50, 0, ''],
  ['something new', 50, 0, 'reward'],
])(
  'with the state "%s", the bounty %j and the proposed best answer %j (0: none), a help request announces a reward, a refund or nothing: "%s"',
  (state, gross, proposed_reply, told) => {
    const terms = { state, gross, proposed_reply }
    expect(
      [helpHasReward(terms) && 'reward', helpRefundProposed(terms) && 'refund'].filter(Boolean).join(),
    ).toBe(told)
  },
)

it('users cannot answer their own help requests, even if the service would allow it', () => {
  const request = (owner: boolean) => ({ owner, help: { state: 'open', can_answer: true } }) as HelpPostDetail
  expect([true, false].map((owner) => canAnswerHelp(request(owner)))).toEqual([false, true])
})

it.each([
  [3, 5, '3'],
  [60, 100, '60+'],
])(
  'a help request with %d answers among %d comments shows "%s" as the number of answers',
  (answers, replies, count) => {
    const list = Array.from({ length: replies }, (_, id) => ({
      id,
      body: '',
      parent_id: id < answers ? '0' : 1,
    }))
    expect(helpAnswerCount(list)).toBe(count)
  },
)
