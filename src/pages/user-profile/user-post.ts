import type { Id } from '@/api/records/reply'
import { numberOrZero } from '@/api/replies'
import { openCommunityKind } from '@/shell/link-router'

/** A post that the user has written in the writing community, or an answer to a post. */
export interface UserPost {
  id: Id
  kind: string
  /** The id of the answer. 0 or missing if this is a post. */
  reply_id?: Id
  title?: string
  excerpt?: string
  cover_url?: string
  created_at?: string
}

const answerIdOf = ({ reply_id }: UserPost) => numberOrZero(reply_id)

/**
 * All answers to a post have the `id` of that post. The key also contains their `reply_id`, which tells them apart.
 */
export const postKey = (post: UserPost) => `${post.kind}:${post.id}:${answerIdOf(post)}`

const kindLabels: Record<string, [post: string, answer: string] | undefined> = {
  manuscript: ['全民编辑', '全民编辑'],
  help: ['求助问答', '求助回答'],
  discussion: ['创作圈话题', '创作圈回答'],
}
export const postLabel = (post: UserPost) => kindLabels[post.kind]?.[answerIdOf(post) ? 1 : 0] ?? ''

export function openPost(post: UserPost) {
  const { kind, id } = post
  const answerField = { discussion: 'answer', help: 'reply' }[kind]
  openCommunityKind(
    { kind, post: id, ...(answerField && { [answerField]: answerIdOf(post) }) },
    { requireAuth: false },
  )
}
