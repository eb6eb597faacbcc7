import type { Notification } from '@/api/records/notification'
import { isMissingId, recordOrEmpty } from '@/api/replies'
import { navigateTo } from '@/platform/pages'
import { openCommunityKind } from '@/shell/link-router'

/**
 * Returns a function that opens the article or community post of a message. Undefined for all other messages, such as
 * those about new followers.
 */
export function targetOpenerOf({ target_type = '', target_id, extra_data }: Notification) {
  const { article_id, answer_id, reply_id } = recordOrEmpty(extra_data)
  const [, kind] = /^writing_(manuscript|discussion|help)$/.exec(target_type) ?? []
  if (kind) return () => void openCommunityKind({ kind, post: target_id, answer: answer_id, reply: reply_id })
  if (isMissingId(article_id)) return undefined
  return () => void navigateTo('/pages/article-detail/article-detail', { id: article_id, comment: target_id })
}
