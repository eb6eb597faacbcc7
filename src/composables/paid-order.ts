import type { StillWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import { recordIn } from '@/api/replies'
import { showModal } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

/** What is paid for: a kind of thing for one work, chapter or meeting, whatever was typed for it. */
export interface Ordered {
  kind: string
  subject: Id
  isWanted: StillWanted
  /** What there is before it is made, for whoever has to tell the new from the old; small, since the device keeps it. */
  known?: () => unknown
  /**
   * Where the page itself shows what comes: a yes that finds it closed leaves the order open, and the same page, opened
   * again, looks for it as after a lost answer. Left out, whoever ordered takes the answer also later.
   */
  isHeard?: StillWanted
  /** For whoever can say where the last one will be found. */
  question?: { title: string; content: string; confirmText: string }
}

/** An order that has left, and that the service has not answered. */
interface Note {
  at: number
  known?: unknown
}

const minute = 60_000
const day = 24 * 60 * minute
/** The service may work on so long. */
const mayLast = 30 * minute
/** What was found late is still its author's. */
const keptFor = 30 * day

const usualQuestion = {
  title: '提示',
  content: '上次没有收到结果，可能仍在生成，也可能已经扣费。再次生成会另外扣费。',
  confirmText: '仍要生成',
}

/** By kind and subject, the oldest first. They belong to whoever is signed in now, also when the answer comes later. */
function notesOf(name: string) {
  const key = `unanswered_orders:${readUser()?.id ?? ''}`
  const all = (): Record<string, Note[]> => recordIn(getStorage(key))
  const read = () => all()[name] ?? []

  function write(notes: Note[]) {
    const isFresh = ([, notes]: [string, Note[]]) => Date.now() - (notes.at(-1)?.at ?? 0) < keptFor
    try {
      setStorage(key, Object.fromEntries(Object.entries({ ...all(), [name]: notes }).filter(isFresh)))
    } catch {
      // A device without room keeps nothing; what was ordered is made all the same.
    }
  }
  return { read, write }
}

/**
 * One order of what costs words. No answer is not a no: until there is one the device remembers it, so that nobody pays
 * again for what may still be on its way. It is handed on as the `isWanted` of the call, which says when it leaves;
 * what goes past the calls with a price says so itself, by `leaves`.
 */
export function paidOrder({
  kind,
  subject,
  isWanted,
  known,
  isHeard = () => true,
  question = usualQuestion,
}: Ordered) {
  const notes = notesOf(`${kind}:${subject}`)
  let own: Note | undefined
  const isOwn = ({ at }: Note) => at === own?.at

  return Object.assign(() => isWanted(), {
    /** The price is agreed to. A phone without a connection sends nothing. */
    leaves() {
      if (!navigator.onLine || own) return
      const before = notes.read()
      own = { at: Math.max(Date.now(), (before.at(-1)?.at ?? 0) + 1), known: known?.() }
      notes.write([...before, own])
    },
    /** The service has spoken. What it refuses says nothing of an earlier order of the same. */
    answered(isMade: boolean) {
      if (own && (!isMade || isHeard()))
        notes.write(notes.read().filter((note) => !isOwn(note) && !(isMade && note.at < own!.at)))
      own = undefined
    },
    /** It has left, and nobody knows what has come of it. */
    isOpen: () => own !== undefined,
    /** The oldest order of the same without an answer, which may be of an earlier run of the app. */
    former: (): Note | undefined => notes.read()[0],
    /** What has come of it can be told from what there was before, if that matters. */
    isTraceable: () => !known || own?.known !== undefined,
    /** It has been found. */
    settle: () => notes.write([]),
    /** Asked ahead of the price. False where its author would rather wait for the last one. */
    async mayBegin(): Promise<boolean> {
      const last = notes.read().at(-1)
      if (!last || Date.now() - last.at > mayLast) return true
      const answer = await showModal({
        ...question,
        cancelText: '再等等',
        closesBeside: true,
        isWanted,
      })
      return answer.confirm
    },
  })
}

export type PaidOrder = ReturnType<typeof paidOrder>

/** Whether one is open, for whoever asks about it later. */
export const isOrdered = (ordered: Pick<Ordered, 'kind' | 'subject'>) =>
  paidOrder({ ...ordered, isWanted: () => false }).former() !== undefined
