import type { ApiReply } from '@/api/records/reply'
import { rowsOrEmpty } from '@/api/replies'
import type { QueryValues } from '@/platform/address'
import type { createRefreshHistory } from '@/view-modules/feed/refresh-history'
import { postRows, type HomeRow } from '@/view-modules/feed/rows'
import type { LoadOptions } from './useFeed'
import { useFreshPages } from './useFreshPages'

interface PostsOptions {
  history: ReturnType<typeof createRefreshHistory<string>>
  fetch: (cursor: string, fields: QueryValues) => Promise<ApiReply>
  idOf: (row: HomeRow) => string
  onShown?: (data: any, kind: LoadOptions['kind']) => void
}

/** The posts of the writing community: topics, answers and requests for help. */
export const usePosts = ({ fetch, ...options }: PostsOptions) =>
  useFreshPages<string>({
    ...options,
    fetch: (cursor = '', fields) => fetch(cursor, fields),
    rowsIn: (data, existingRows) => postRows(rowsOrEmpty(data), existingRows),
    // At the end of the list, the service may return the same cursor again.
    nextCursorIn: ({ next_cursor }, requestedCursor) =>
      next_cursor && next_cursor !== requestedCursor ? next_cursor : undefined,
    refreshStateIn: ({ refresh_applied, next_cursor }) => ({
      refresh_applied,
      hasMore: Boolean(next_cursor),
    }),
  })
