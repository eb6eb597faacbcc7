/*
 * Collects what a user has written or marked and turns it into rows for the personal lists. Posts,
 * replies and marks first become activities of one shape, which are then filtered by kind of post,
 * sorted by their own time and joined with the listed post. One post can therefore appear in
 * several rows.
 */
import { Refusal, type OpenCall } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { excerptOf, listedPost, newestFirst, postsOfKind } from './posts.ts'
import type { MarkRow, PostRow, ReplyRow } from './rows.ts'

/**
 * Something that a user has done in the community, such as writing or liking an answer, and the post to which it
 * belongs.
 */
interface Activity {
  /**
   * The id of the post, reply or mark itself. It becomes `activity_id`, which tells apart several
   * rows of the same post.
   */
  id: number
  post: PostRow
  created_at: string
  /**
   * Spread last into the row, so a field here replaces one of the same name from the listed post.
   */
  fields?: object
}

/**
 * A direct reply to a manuscript counts as a comment, not as an answer.
 */
const isAnswer = ({ parent_id }: ReplyRow, { kind }: PostRow) => !parent_id && kind !== 'manuscript'

/**
 * Returns what the reader has done in the community, the latest first. The parameter `mine` of the request selects
 * the kind of activity, such as `favorite` or `answers`.
 */
export function recordsOf(call: OpenCall) {
  const { store, user, query } = call
  if (!user) throw new Refusal('请先登录', 401)

  const own = (posts: PostRow[]) => posts.filter(({ author_id }) => author_id === user.id)
  // Without `activity_kind` the field is undefined, and JSON leaves it out.
  const ownPosts = (kind: string, activity_kind?: string): Activity[] =>
    own(postsOfKind(store, kind)).map((post) => ({
      id: post.id,
      post,
      created_at: post.created_at,
      fields: { activity_kind },
    }))

  const ownReplies = (isWanted: (reply: ReplyRow, post: PostRow) => boolean): Activity[] =>
    rowsOf(store.postReplies).flatMap((reply) => {
      const post = store.posts[reply.post_id]
      // Replies whose post no longer exists are skipped, since a row cannot be built without it.
      if (reply.user_id !== user.id || !post || !isWanted(reply, post)) return []
      const isOfTopic = post.kind === 'discussion'
      // In a topic, `answer_id` names the answer to open: for a comment the one above it, for an
      // answer the reply itself.
      const fields = {
        ...(isOfTopic && { answer_id: reply.answer_id || reply.id }),
        reply_id: reply.id,
        activity_excerpt: excerptOf(reply),
        ...(isAnswer(reply, post) && { activity_kind: 'answer' }),
      }
      return { id: reply.id, post, created_at: reply.created_at, fields }
    })

  const markedPosts = (reaction: MarkRow['reaction']): Activity[] =>
    rowsOf(store.postMarks).flatMap((mark) => {
      const post = store.posts[mark.post_id]
      if (mark.user_id !== user.id || mark.reaction !== reaction || !post) return []
      const { id, created_at, answer_id, side } = mark
      // A mark on the post itself has `answer_id` 0 and finds no reply, so the row gets no excerpt
      // of an answer.
      const answer = store.postReplies[answer_id]
      const fields = {
        ...(answer && { answer_id, activity_excerpt: excerptOf(answer) }),
        ...(side && { my_vote_side: side }),
      }
      return { id, post, created_at, fields }
    })

  // The entries are functions, so only the requested list is computed.
  const activities: Record<string, () => Activity[]> = {
    posts: () => ownPosts(query.kind),
    vote: () => markedPosts('vote'),
    favorite: () => markedPosts('favorite'),
    like: () => markedPosts('like'),
    comments: () => ownReplies((reply, post) => !isAnswer(reply, post)),
    answers: () => ownReplies(isAnswer),
    qa: () => {
      const kind = query.scope === 'help' ? 'help' : 'discussion'
      return [
        ...ownPosts(kind, 'post'),
        ...ownReplies((reply, post) => post.kind === kind && isAnswer(reply, post)),
      ]
    },
  }
  const isOfKind = ({ post }: Activity) => ['all', undefined, post.kind].includes(query.kind)
  // An unknown `mine` gives an empty list. The order follows the activity: an old post that was
  // liked today comes before a newer one liked yesterday, while its `created_at` remains that of
  // the post.
  return newestFirst((activities[query.mine]?.() ?? []).filter(isOfKind)).map(
    ({ id, post, created_at, fields }) => ({
      ...listedPost(store, post),
      activity_id: id,
      activity_at: created_at,
      ...fields,
    }),
  )
}
