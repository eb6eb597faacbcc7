import type { Id } from '@/api/records/reply'

/**
 * Remembers changes that the service has saved. Replies to requests that were sent earlier still have the old values,
 * and are corrected with these changes.
 */
export function recentChanges<Row extends { id: Id }>() {
  const changes: { id: Id; fields: Partial<Row> }[] = []
  return {
    add: (id: Id, fields: Partial<Row>) => void changes.push({ id, fields }),
    /**
     * Call this when a request is sent. Returns a function that updates a row of the reply with all changes saved
     * since then.
     */
    trackRequest() {
      const countAtStart = changes.length
      return (row: Row): Row =>
        changes
          .slice(countAtStart)
          .reduce((row, { id, fields }) => (`${id}` === `${row.id}` ? { ...row, ...fields } : row), row)
    },
  }
}
