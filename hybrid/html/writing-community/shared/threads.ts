import { listOrEmpty } from '@/api/replies'
import { publicName } from '@/shell/public-name'
import type { WritingReply } from '../records'

export const authorName = ({ author }: { author?: string }) => publicName(author)

export interface Thread {
  first: WritingReply
  /**
   * All further comments of the thread in one list, without levels. `to` is the name of the user to whom each of them
   * replies.
   */
  replies: (WritingReply & { to: string })[]
}

/**
 * Groups comments into threads. A reply to a reply belongs to the thread of the first comment. If the service has not
 * sent the parent of a reply before it, the reply begins a thread.
 */
export function threadsOf(replies?: WritingReply[]): Thread[] {
  const threads: Thread[] = []
  const entriesById = new Map<string, { reply: WritingReply; thread: Thread }>()
  for (const reply of listOrEmpty(replies)) {
    const parent = entriesById.get(String(reply.parent_id))
    const thread = parent?.thread ?? { first: reply, replies: [] }
    if (parent) thread.replies.push({ ...reply, to: authorName(parent.reply) })
    else threads.push(thread)
    entriesById.set(String(reply.id), { reply, thread })
  }
  return threads
}
