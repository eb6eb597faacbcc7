import { listOrEmpty } from '@/api/replies'
import { publicName } from '@/shell/public-name'
import type { WritingReply } from '../records'

export const authorName = ({ author }: { author?: string }) => publicName(author)

export interface Thread {
  first: WritingReply
  /** Flat, in their order, each with the name of whoever it answers. */
  answers: (WritingReply & { to: string })[]
}

/** Answers to answers stand in the same thread; a comment whose parent has not come before it begins one. */
export function threadsOf(replies?: WritingReply[]): Thread[] {
  const threads: Thread[] = []
  const placeOf = new Map<string, { reply: WritingReply; thread: Thread }>()
  for (const reply of listOrEmpty(replies)) {
    const parent = placeOf.get(String(reply.parent_id))
    const thread = parent?.thread ?? { first: reply, answers: [] }
    if (parent) thread.answers.push({ ...reply, to: authorName(parent.reply) })
    else threads.push(thread)
    placeOf.set(String(reply.id), { reply, thread })
  }
  return threads
}
