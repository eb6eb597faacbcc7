import type { Ref } from 'vue'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { parseList } from '@/api/replies'
import type { FeedList } from './useFeed'

/** Returns the data of a reply. Throws if the service has refused the request, or has sent no data. */
export function dataOrThrow(reply: ApiReply) {
  if (!hasRequestedData(reply) || !reply.data) throw new Error()
  return reply.data
}

/** A list that arrives in a single reply. Its converted rows are stored in `target` when the feed shows them. */
export const wholeList = <T, Value>(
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
