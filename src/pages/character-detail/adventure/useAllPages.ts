import type { ApiReply } from '@/api/records/reply'
import { readListPage } from '@/composables/list-page'
import { useRemoteValue } from '@/composables/useRemoteValue'

const pageSize = 50
const mostPages = 100

interface WholeList<Row> {
  rows: Row[]
  total: number
}
type LoadPage = (query: { page: number; limit: number }) => Promise<unknown>

async function readAll<Row>(load: LoadPage): Promise<ApiReply<WholeList<Row>>> {
  const rows: Row[] = []
  let total = 0
  for (let page = 1; page <= mostPages; page++) {
    const found = readListPage<Row>(await load({ page, limit: pageSize }))
    rows.push(...found.rows)
    total = found.total || rows.length
    const isLast = found.total ? rows.length >= total : found.rows.length < pageSize
    if (!found.rows.length || isLast) break
  }
  return { code: 200, data: { rows, total } }
}

/** A list that is looked through as a whole. */
export const useAllPages = <Row>(load: LoadPage, onRead?: (rows: Row[]) => void) =>
  useRemoteValue<WholeList<Row>>(
    () => readAll<Row>(load),
    (list: WholeList<Row>) => {
      onRead?.(list.rows)
      return list
    },
  )
