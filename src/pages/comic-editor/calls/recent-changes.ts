import type { Id } from '@/api/records/reply'

/** What the service has taken. Answers to requests that were sent before that know nothing of it. */
export function recentChanges<Row extends { id: Id }>() {
  const changes: { id: Id; fields: Partial<Row> }[] = []
  return {
    note: (id: Id, fields: Partial<Row>) => void changes.push({ id, fields }),
    /** Called when a request is sent; gives what brings a row of its answer up to date. */
    trackRequest() {
      const known = changes.length
      return (row: Row): Row =>
        changes
          .slice(known)
          .reduce((row, { id, fields }) => (`${id}` === `${row.id}` ? { ...row, ...fields } : row), row)
    },
  }
}
