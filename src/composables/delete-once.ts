import type { ApiReply, Id } from '@/api/records/reply'
import { accepted } from '@/api/replies'
import { readListPage } from './list-page'

/**
 * The reply to a deletion; undefined when none came. What is gone is gone: unless the service says yes, its row is looked
 * for among what is left, since the yes may have been lost, or somebody else was quicker.
 */
export async function deleteOnce(
  request: Promise<ApiReply>,
  id: Id,
  load: () => Promise<unknown>,
): Promise<ApiReply | undefined> {
  const reply = await request.catch(() => undefined)
  if (accepted(reply)) return reply
  const isListed = (left: unknown) =>
    readListPage<{ id: Id | null }>(left).rows.some((row) => String(row.id) === String(id))
  const isLeft = await load()
    .then(isListed)
    .catch(() => true)
  return isLeft ? reply : { code: 200, msg: '删除成功' }
}
