import type { ApiReply } from '@/api/records/reply'
import { readListPage } from '@/composables/list-page'
import { useRemoteValue } from '@/composables/useRemoteValue'

const pageSize = 50
const maxPages = 100

interface WholeList<Row> {
  rows: Row[]
  total: number
}
type LoadPage = (query: { page: number; limit: number }) => Promise<unknown>

async function fetchAllPages<Row>(load: LoadPage): Promise<ApiReply<WholeList<Row>>> {
  const rows: Row[] = []
  let total = 0
  for (let page = 1; page <= maxPages; page++) {
    const loadedPage = readListPage<Row>(await load({ page, limit: pageSize }))
    rows.push(...loadedPage.rows)
    total = loadedPage.total || rows.length
    const isLast = loadedPage.total ? rows.length >= total : loadedPage.rows.length < pageSize
    if (!loadedPage.rows.length || isLast) break
  }
  return { code: 200, data: { rows, total } }
}

/** Loads all pages of a list at once, so that an entry can be found whatever page it is on. */
export const useAllPages = <Row>(load: LoadPage, onRead?: (rows: Row[]) => void) =>
  useRemoteValue<WholeList<Row>>(
    () => fetchAllPages<Row>(load),
    (list: WholeList<Row>) => {
      onRead?.(list.rows)
      return list
    },
  )
