import { listOrEmpty } from '@/api/replies'
import { publicName } from '@/shell/public-name'
import type { PostComment } from '../records'

export const authorName = ({ author }: { author?: string }) => publicName(author)

export interface Thread {
  comment: PostComment
  /**
   * All other comments of the thread in one list: replies to replies are not nested. `replyingTo` is the name of the user to
   * whom a comment replies.
   */
  replies: (PostComment & { replyingTo: string })[]
}

/**
 * Groups comments into threads. A thread contains a comment, the replies to it, and all replies to these. If the
 * comment that a reply refers to is missing in `comments`, or comes later, the reply begins a thread of its own.
 */
export function threadsOf(comments?: PostComment[]): Thread[] {
  const threads: Thread[] = []
  const entriesById = new Map<string, { comment: PostComment; thread: Thread }>()
  for (const comment of listOrEmpty(comments)) {
    const parent = entriesById.get(String(comment.parent_id))
    const thread = parent?.thread ?? { comment, replies: [] }
    if (parent) thread.replies.push({ ...comment, replyingTo: authorName(parent.comment) })
    else threads.push(thread)
    entriesById.set(String(comment.id), { comment, thread })
  }
  return threads
}
