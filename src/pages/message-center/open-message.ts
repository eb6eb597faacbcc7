import type { Notification } from '@/api/records/notification'
import { isMissingId, recordOrEmpty } from '@/api/replies'
import { navigateTo } from '@/platform/pages'
import { openCommunityKind } from '@/shell/link-router'

/** The way to what a message is about: only articles and the writing community have one. */
export function wayTo({ target_type = '', target_id, extra_data }: Notification) {
  const { article_id, answer_id, reply_id } = recordOrEmpty(extra_data)
  const [, kind] = /^writing_(manuscript|discussion|help)$/.exec(target_type) ?? []
  if (kind) return () => void openCommunityKind({ kind, post: target_id, answer: answer_id, reply: reply_id })
  if (isMissingId(article_id)) return undefined
  return () => void navigateTo('/pages/article-detail/article-detail', { id: article_id, comment: target_id })
}
