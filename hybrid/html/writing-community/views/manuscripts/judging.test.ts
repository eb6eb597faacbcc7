import { expect, it } from 'vitest'
import { isFavorite, ownSide, rateOf, withVote } from './judging'
import type { Manuscript } from './manuscript'

it('a manuscript that nobody has judged takes a vote, also where the service sends a record for no list', () => {
  const post = { id: 201, reactions: {}, gift_points: {} } as unknown as Manuscript
  expect([ownSide(post), isFavorite(post), rateOf(post, 1)]).toEqual([0, false, undefined])
  const judged = withVote(post, -1, true)
  expect([ownSide(judged), rateOf(judged, -1)]).toEqual([-1, 100])
})
