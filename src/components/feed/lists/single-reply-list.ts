import type { Ref } from 'vue'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { parseList } from '@/api/replies'
import type { FeedList } from './useFeed'

export function dataOrThrow(reply: ApiReply) {
  if (!hasRequestedData(reply) || !reply.data) throw new Error()
  return reply.data
}

/**
 * A list that arrives in a single reply. `load` returns a function that stores the converted rows in `target`. The
 * feed calls this function when it shows the list.
 */
export const singleReplyList = <T, Value>(
  request: () => Promise<ApiReply>,
  convert: (list: T[]) => Value,
  target: Ref<Value>,
): FeedList => ({
  async load() {
    const list = parseList<T>(dataOrThrow(await request()))
    if (!list) throw new Error()
    const value = convert(list)
    return () => (target.value = value)
  },
})
