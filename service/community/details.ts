import type { OpenCall } from '../core/call.ts'
import { helpOf, isQualified } from './help.ts'
import { markOf, reactionsOf } from './marks.ts'
import { listedPost, repliesTo, shownReply } from './posts.ts'
import type { PostRow } from './rows.ts'

/** A detail holds no more than these; the rest is not read. */
const mostReplies = 100

export function detailOf(call: OpenCall, post: PostRow) {
  const { store, user } = call
  const marked = { post_id: post.id, answer_id: 0 }
  return {
    ...listedPost(store, post),
    body: post.body,
    owner: post.author_id === user?.id,
    replies: repliesTo(store, post)
      .slice(0, mostReplies)
      .map((reply) => ({
        ...shownReply(store, reply),
        ...(post.help && { qualified: isQualified(post, reply) ? 1 : 0 }),
      })),
    reactions: [...reactionsOf(call, marked, post), ...votesOn(call, post)],
    ...(post.help && { help: helpOf(call, post, post.help) }),
    ...(post.judged && {
      gift_catalog: store.gifts,
      gift_points: [1, -1].map((side) => ({ side, points: post.judged!.gift_points[side] })),
    }),
  }
}

/** A side without a vote is not mentioned. */
function votesOn(call: OpenCall, { id, judged }: PostRow) {
  const own = markOf(call, { post_id: id, answer_id: 0 }, 'vote')
  return [1, -1].flatMap((side) =>
    judged?.votes[side]
      ? { reaction: 'vote', side, total: judged.votes[side], mine: own?.side === side ? 1 : 0 }
      : [],
  )
}
