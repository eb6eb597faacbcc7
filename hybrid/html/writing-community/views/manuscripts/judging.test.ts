import { expect, it } from 'vitest'
import { isFavorite, votedSideOf, percentOf, withVote } from './judging'
import type { Manuscript } from './manuscript'

it('a manuscript without votes can be voted on, even if the service sends empty records instead of lists', () => {
  const post = { id: 201, reactions: {}, gift_points: {} } as unknown as Manuscript
  expect([votedSideOf(post), isFavorite(post), percentOf(post, 1)]).toEqual([0, false, undefined])
  const judged = withVote(post, -1, true)
  expect([votedSideOf(judged), percentOf(judged, -1)]).toEqual([-1, 100])
})
