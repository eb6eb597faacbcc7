import type { OpenCall } from '../core/call.ts'
import { helpOf, isQualified } from './help.ts'
import { reactionsOf, votesOn } from './marks.ts'
import { listedPost, repliesTo, shownReply } from './posts.ts'
import type { PostRow } from './rows.ts'

/** A detail holds no more than these; the rest is not read. */
const mostReplies = 100

export function detailOf(call: OpenCall, post: PostRow) {
  const { store, user } = call
  const { id, body, author_id, help, judged } = post
  return {
    ...listedPost(store, post),
    body,
    owner: author_id === user?.id,
    replies: repliesTo(store, post)
      .slice(0, mostReplies)
      .map((reply) => ({
        ...shownReply(store, reply),
        ...(help && { qualified: isQualified(post, reply) ? 1 : 0 }),
      })),
    reactions: [...reactionsOf(call, { post_id: id, answer_id: 0 }, post), ...votesOn(call, post)],
    ...(help && { help: helpOf(call, post, help) }),
    ...(judged && {
      gift_catalog: store.gifts,
      gift_points: [1, -1].map((side) => ({ side, points: judged.gift_points[side] })),
    }),
  }
}
