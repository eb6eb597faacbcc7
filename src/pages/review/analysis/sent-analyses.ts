import type { BookAnalysisRow } from '@/api/records/book-analysis'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

interface SentAnalysis {
  at: number
  /**
   * All that the service's history tells about an analysed text: "scene", or "full" followed by the title of the
   * book. It does not tell, for example, which of two scenes a result belongs to.
   */
  kind: string
  /** A hash of what the user has entered, such as the text of a scene, or the title and author of a book. */
  subject: string
  /** The id of the analysis in the history. Missing as long as it is unknown. */
  id?: Id
  /** True if the user has not seen the result yet, because the page was closed or the result could not be loaded. */
  isUnseen?: boolean
}

const maxStored = 40
const maxAnalysisTimeMs = 30 * 60_000

/**
 * Remembers on the device which texts were sent to be analysed, because the history of the service does not tell
 * which text a result belongs to.
 *
 * If the reply to an analysis was lost, `findRecord` looks for its result in the history. If two texts are waiting
 * for a result, a new result may belong to either of them, so it is not used.
 */
export function sentAnalysisStore() {
  const storageKey = `sent_analyses:${readUser()?.id ?? ''}`
  const storedAnalyses = () => getStorage<SentAnalysis[]>(storageKey) || []
  const hasNoRecord = ({ id }: SentAnalysis) => id === undefined

  function write(sent: SentAnalysis[]) {
    try {
      setStorage(storageKey, sent.slice(-maxStored))
    } catch {
      // If the device is full, the analysis is not remembered, and its result is not looked for later.
    }
  }

  /**
   * Remembers an analysis that is being sent. Call the returned function when the reply has arrived: with the id of
   * the result, or without an id if the service has refused.
   */
  function add(kind: string, subject: string) {
    const at = Date.now()
    const isThis = (sent: SentAnalysis) => sent.at === at && sent.subject === subject
    write([...storedAnalyses(), { at, kind, subject }])
    return (id?: Id, isUnseen?: boolean) =>
      write(
        storedAnalyses().flatMap((sent) =>
          isThis(sent) ? (id === undefined ? [] : { ...sent, id, isUnseen }) : sent,
        ),
      )
  }

  /**
   * Returns the id of a result that the user has not seen yet. The app shows that result instead of charging for a
   * new one. `subject` is the hash of the scene or book.
   */
  const unseenRecordId = (subject: string) =>
    storedAnalyses().find((sent) => sent.isUnseen && sent.subject === subject)?.id
  const markSeen = (id: Id) =>
    write(storedAnalyses().map((sent) => (isSameId(sent.id, id) ? { ...sent, isUnseen: undefined } : sent)))

  /**
   * Finds the result of an analysis whose reply was lost. `rows` are the new results in the history, and `subject` is
   * the hash of the scene or book. Returns undefined if the result may belong to another scene or book.
   */
  function findRecord(rows: BookAnalysisRow[], subject: string) {
    const sent = storedAnalyses()
    const sentAnalysis = sent.find((other) => hasNoRecord(other) && other.subject === subject)
    // Whether `other` is a different text of the same kind whose result is missing as well. A new result in the
    // history could then belong to either text, so it is not used.
    const isRival = (other: SentAnalysis) =>
      hasNoRecord(other) &&
      other.subject !== subject &&
      other.kind === sentAnalysis?.kind &&
      other.at > sentAnalysis.at - maxAnalysisTimeMs
    if (!sentAnalysis || sent.some(isRival)) return undefined
    const row = rows.find(({ id }) => !sent.some((other) => isSameId(other.id, id)))
    if (row)
      write(
        sent.map((other) =>
          other === sentAnalysis ? { ...sentAnalysis, id: row.id, isUnseen: true } : other,
        ),
      )
    return row
  }

  return { add, unseenRecordId, markSeen, findRecord }
}
