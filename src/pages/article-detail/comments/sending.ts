import { api } from '@/api'
import type { ArticleComment } from '@/api/records/article'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, listIn } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import type { Comments } from './useComments'

interface Comment {
  article_id: Id
  content: string
  user_id: Id
  username?: string
}
interface Reply {
  parent_id: Id
  content: string
  reply_to_id: Id | null
}

const pageSize = 20
const rowsIn = (reply: ApiReply) => ({ ...reply, data: listIn<ArticleComment>(reply.data?.list) })

/** Sends what is said about an article. What got no answer is looked for among the newest comments or the last replies. */
export function senders({ comments, replies, isOwn }: Comments) {
  const way = {
    before: () =>
      comments.rows.length || comments.empty
        ? [...comments.rows.flatMap((row) => [row, ...(row.replies ?? [])]), ...replies.rows]
        : null,
    isFrom: (row: ArticleComment, { content }: { content: string }) =>
      isOwn(row) && isSameTitle(row.content, content),
    isCreated: accepted,
  }
  return {
    sendComment: sendOnce<Comment, ArticleComment>({
      ...way,
      send: api.addComment,
      load: async ({ article_id }) => rowsIn(await api.getComments(article_id)),
    }),
    sendReply: sendOnce<Reply, ArticleComment>({
      ...way,
      send: api.submitReply,
      async load({ parent_id }) {
        const count = comments.rows.find(({ id }) => id === parent_id)?.reply_total ?? 0
        return rowsIn(await api.getCommentReplies(parent_id, Math.floor(count / pageSize) + 1))
      },
    }),
  }
}
