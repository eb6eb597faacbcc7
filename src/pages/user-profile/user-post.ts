import type { Id } from '@/api/records/reply'
import { numberOrZero } from '@/api/replies'
import { openCommunityKind } from '@/shell/link-router'

/** What somebody has written in the community: a post, or an answer to one. */
export interface UserPost {
  id: Id
  kind: string
  /** Above 0: that answer. */
  reply_id?: Id
  title?: string
  excerpt?: string
  cover_url?: string
  created_at?: string
}

const answerOf = ({ reply_id }: UserPost) => numberOrZero(reply_id)

/** Answers have the id of their post. */
export const postKey = (post: UserPost) => `${post.kind}:${post.id}:${answerOf(post)}`

const labels: Record<string, [post: string, answer: string] | undefined> = {
  manuscript: ['全民编辑', '全民编辑'],
  help: ['求助问答', '求助回答'],
  discussion: ['创作圈话题', '创作圈回答'],
}
export const postLabel = (post: UserPost) => labels[post.kind]?.[answerOf(post) ? 1 : 0] ?? ''

export function openPost(post: UserPost) {
  const { kind, id } = post
  const answer = { discussion: 'answer', help: 'reply' }[kind]
  openCommunityKind({ kind, post: id, ...(answer && { [answer]: answerOf(post) }) }, { requireAuth: false })
}
