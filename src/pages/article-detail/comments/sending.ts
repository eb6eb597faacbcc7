import { api } from '@/api'
import type { ArticleComment, NewArticleComment, NewArticleReply } from '@/api/records/article'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, isSameId, listIn } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { unansweredOnDevice } from '@/composables/unanswered'
import type { Comments } from './useComments'

const pageSize = 20
const rowsIn = (reply: ApiReply) => ({ ...reply, data: listIn<ArticleComment>(reply.data?.list) })

/** Sends what is said about an article. What got no answer is looked for among the newest comments or the last replies. */
export function senders(article: Id, { comments, replies, isOwn }: Comments) {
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
    sendComment: sendOnce<NewArticleComment, ArticleComment>({
      ...way,
      send: api.addComment,
      load: async ({ article_id }) => rowsIn(await api.getComments(article_id)),
      ...unansweredOnDevice(`unanswered_article_comment:${article}`),
    }),
    sendReply: sendOnce<NewArticleReply, ArticleComment>({
      ...way,
      send: api.submitReply,
      async load({ parent_id }) {
        const count = comments.rows.find(({ id }) => isSameId(id, parent_id))?.reply_total ?? 0
        return rowsIn(await api.getCommentReplies(parent_id, Math.floor(count / pageSize) + 1))
      },
      ...unansweredOnDevice(`unanswered_article_reply:${article}`),
    }),
  }
}
