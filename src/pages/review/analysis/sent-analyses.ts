import type { BookAnalysisRow } from '@/api/records/book-analysis'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

interface Sent {
  at: number
  /** As far as the history tells analyses apart. */
  kind: string
  /** What was analysed. */
  subject: string
  /** The record that has come of it; missing while nobody knows. */
  id?: Id
  /** The page had closed when it came, or could not open it. */
  isUnseen?: boolean
}

const mostKept = 40
const mayLast = 30 * 60_000

/**
 * The history does not say which text a record belongs to. The device remembers what it has sent: a record is that of
 * an order where no other one can have made it.
 */
export function sentAnalyses() {
  const place = `sent_analyses:${readUser()?.id ?? ''}`
  const all = () => getStorage<Sent[]>(place) || []
  const isOpen = ({ id }: Sent) => id === undefined

  function write(sent: Sent[]) {
    try {
      setStorage(place, sent.slice(-mostKept))
    } catch {
      // A device without room keeps nothing, and then no record is taken for another.
    }
  }

  /** Returns what takes the record that has come of it; none after a refusal. */
  function note(kind: string, subject: string) {
    const at = Date.now()
    const isThis = (sent: Sent) => sent.at === at && sent.subject === subject
    write([...all(), { at, kind, subject }])
    return (id?: Id, isUnseen?: boolean) =>
      write(
        all().flatMap((sent) => (isThis(sent) ? (id === undefined ? [] : { ...sent, id, isUnseen }) : sent)),
      )
  }

  const unseen = (subject: string) => all().find((sent) => sent.isUnseen && sent.subject === subject)?.id
  const noteSeen = (id: Id) =>
    write(all().map((sent) => (isSameId(sent.id, id) ? { ...sent, isUnseen: undefined } : sent)))

  /** Which of the new records is that of an order without an answer. */
  function find(rows: BookAnalysisRow[], subject: string) {
    const sent = all()
    const own = sent.find((other) => isOpen(other) && other.subject === subject)
    const isRival = (other: Sent) =>
      isOpen(other) && other.subject !== subject && other.kind === own?.kind && other.at > own.at - mayLast
    if (!own || sent.some(isRival)) return undefined
    const row = rows.find(({ id }) => !sent.some((other) => isSameId(other.id, id)))
    if (row) write(sent.map((other) => (other === own ? { ...own, id: row.id, isUnseen: true } : other)))
    return row
  }

  return { note, unseen, noteSeen, find }
}
