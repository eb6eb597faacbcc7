import { api } from '@/api'
import type { ArticleComment, NewArticleComment, NewArticleReply } from '@/api/records/article'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { Comments } from './useComments'

const repliesPerPage = 20

/**
 * Returns the functions that post a comment or a reply. If no response arrives, the text is looked for among the
 * newest comments, or on the last page of replies, so that it is not posted twice.
 */
export function createSenders(articleId: Id, { comments, replies, isOwn }: Comments) {
  const sharedOptions = {
    existingRows: () =>
      comments.rows.length || comments.empty
        ? [...comments.rows.flatMap((row) => [row, ...(row.replies ?? [])]), ...replies.rows]
        : null,
    isCreatedFrom: (row: ArticleComment, { content }: { content: string }) =>
      isOwn(row) && isSameTrimmed(row.content, content),
    confirmsCreation: isSuccess,
  }
  return {
    sendComment: createOnceSender<NewArticleComment, ArticleComment>({
      ...sharedOptions,
      send: api.addComment,
      loadRows: ({ article_id }) => api.getComments(article_id),
      ...pendingOnDevice(`unanswered_article_comment:${articleId}`),
    }),
    sendReply: createOnceSender<NewArticleReply, ArticleComment>({
      ...sharedOptions,
      send: api.submitReply,
      loadRows({ parent_id }) {
        const count = comments.rows.find(({ id }) => isSameId(id, parent_id))?.reply_total ?? 0
        return api.getCommentReplies(parent_id, Math.floor(count / repliesPerPage) + 1)
      },
      ...pendingOnDevice(`unanswered_article_reply:${articleId}`),
    }),
  }
}
