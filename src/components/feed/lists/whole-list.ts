import type { Ref } from 'vue'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { parseList } from '@/api/replies'
import type { FeedSource } from './useFeed'

/** What a reply brings; throws when it says no, or nothing. */
export function wholeDataOf(reply: ApiReply) {
  if (!hasRequestedData(reply) || !reply.data) throw new Error()
  return reply.data
}

/** A list that comes all at once. */
export const wholeList = <T, Value>(
  request: () => Promise<ApiReply>,
  read: (list: T[]) => Value,
  place: Ref<Value>,
): FeedSource => ({
  async ask() {
    const list = parseList<T>(wholeDataOf(await request()))
    if (!list) throw new Error()
    const value = read(list)
    return () => (place.value = value)
  },
})
