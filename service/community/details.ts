/*
 * Builds the full view of a single post from its row in the lists, its replies and its marks. The
 * parts for help requests and manuscripts appear only if the post has `help` or `judged`. Nothing
 * is changed here, so passed deadlines must have been applied to the post before.
 */
import type { OpenCall } from '../core/call.ts'
import { helpOf, isQualified } from './help.ts'
import { reactionsOf, votesOn } from './marks.ts'
import { listedPost, repliesTo, replyView } from './posts.ts'
import type { PostRow } from './rows.ts'

/** The detail of a post contains only its first 100 replies. The others cannot be loaded. */
const maxReplies = 100

/**
 * Without a login `user?.id` is undefined, which equals no author, so `owner` is false.
 */
export function detailOf(call: OpenCall, post: PostRow) {
  const { store, user } = call
  const { id, body, author_id, help, judged } = post
  return {
    ...listedPost(store, post),
    body,
    owner: author_id === user?.id,
    replies: repliesTo(store, post)
      .slice(0, maxReplies)
      .map((reply) => ({
        ...replyView(store, reply),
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
