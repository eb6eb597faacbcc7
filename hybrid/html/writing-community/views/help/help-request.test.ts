import { expect, it } from 'vitest'
import {
  canAnswerHelp,
  helpAnswerCount,
  helpHasReward,
  helpRefundProposed,
  type HelpPostDetail,
} from './help-request'

it.each([
  ['with a bounty promises it for the best answer', 'open', 50, 0, 'reward'],
  ['with a bounty of 0.00 promises no reward', 'open', '0.00', 0, ''],
  ['still promises its bounty while an answer is proposed as the best one', 'proposed', '50', '9', 'reward'],
  [
    'announces that its author will get the bounty back if no answer is proposed as the best one',
    'proposed',
    50,
    0,
    'refund',
  ],
  [
    'announces that its author will get the bounty back, even if the service sends "0" as text to say that there is no best answer',
    'proposed',
    50,
    '0',
    'refund',
  ],
  ['without a bounty announces no refund if no answer is proposed as the best one', 'proposed', 0, 0, ''],
  [
    'still promises its bounty while the platform decides a dispute about the best answer',
    'disputed',
    50,
    0,
    'reward',
  ],
  ['that was closed no longer promises its bounty', 'closed', 50, 0, ''],
  [
    'still promises its bounty if the app does not know the state of the request',
    'something new',
    50,
    0,
    'reward',
  ],
])('a help request %s', (_, state, gross, proposed_reply, told) => {
  const terms = { state, gross, proposed_reply }
  expect(
    [helpHasReward(terms) && 'reward', helpRefundProposed(terms) && 'refund'].filter(Boolean).join(),
  ).toBe(told)
})

it('users cannot answer their own help requests, even if the service would allow it', () => {
  const request = (owner: boolean) => ({ owner, help: { state: 'open', can_answer: true } }) as HelpPostDetail
  expect([true, false].map((owner) => canAnswerHelp(request(owner)))).toEqual([false, true])
})

it.each([
  [3, 5, '3'],
  [60, 100, '60+'],
])(
  'the service sends at most 100 comments on a help request, so "+" means that there may be more answers: for %d answers among %d comments, the app shows "%s"',
  (answers, replies, count) => {
    const list = Array.from({ length: replies }, (_, id) => ({
      id,
      body: '',
      parent_id: id < answers ? '0' : 1,
    }))
    expect(helpAnswerCount(list)).toBe(count)
  },
)
