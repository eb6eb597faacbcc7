import { api } from '@/api'
import type { ArticleComment, NewArticleComment, NewArticleReply } from '@/api/records/article'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { Comments } from './useComments'

const pageSize = 20

/** Sends what is said about an article. What got no answer is looked for among the newest comments or the last replies. */
export function senders(article: Id, { comments, replies, isOwn }: Comments) {
  const way = {
    existingRows: () =>
      comments.rows.length || comments.empty
        ? [...comments.rows.flatMap((row) => [row, ...(row.replies ?? [])]), ...replies.rows]
        : null,
    isCreatedFrom: (row: ArticleComment, { content }: { content: string }) =>
      isOwn(row) && isSameTitle(row.content, content),
    confirmsCreation: isSuccess,
  }
  return {
    sendComment: sendOnce<NewArticleComment, ArticleComment>({
      ...way,
      send: api.addComment,
      loadRows: ({ article_id }) => api.getComments(article_id),
      ...pendingOnDevice(`unanswered_article_comment:${article}`),
    }),
    sendReply: sendOnce<NewArticleReply, ArticleComment>({
      ...way,
      send: api.submitReply,
      loadRows({ parent_id }) {
        const count = comments.rows.find(({ id }) => isSameId(id, parent_id))?.reply_total ?? 0
        return api.getCommentReplies(parent_id, Math.floor(count / pageSize) + 1)
      },
      ...pendingOnDevice(`unanswered_article_reply:${article}`),
    }),
  }
}
