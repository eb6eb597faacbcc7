import { isUndecided, outcomeOf } from '@/api/answers'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, isRefused, recordIn, rowsIn } from '@/api/replies'
import type { lookOrAsk } from './look-or-ask'

/** What was sent without an answer, and the ids of what there was before. */
export interface Unanswered {
  body: string
  known: string[] | null
}

interface Creation<Body, Row, Data> {
  send: (body: Body) => Promise<ApiReply<Data>>
  /** What there was before; null when that is not known, so that nothing can be looked for. */
  before: () => Row[] | null
  /** What there is now, where it would stand. */
  load: (body: Body) => Promise<ApiReply>
  isFrom: (row: Row, body: Body) => boolean
  /** Whether a reply says that it has been created; for most it has to name it. */
  isCreated?: (reply: ApiReply) => boolean
  /** What makes two of them the same; all that is sent, unless some of it changes by itself. */
  identity?: (body: Body) => unknown
  /** Before the same is sent again; `lookOrAsk` where its author decides what nobody can tell. */
  lookAgain?: typeof lookOrAsk
  /** Of an earlier run of the app, which the phone may close before the answer has come. */
  former?: Unanswered | null
  /** Called with what has to outlive this run of the app. */
  keep?: (unanswered: Unanswered | null) => void
}

/** The service may keep a title without the spaces around it, and an empty one as none. */
export const isSameTitle = (stored: string | null | undefined, sent: string) =>
  (stored ?? '').trim() === sent.trim()

/** What a reply has created; null when it names nothing. */
export function createdIdIn(reply: ApiReply | undefined): Id | null {
  const { novel_id, id, novelId } = recordIn(accepted(reply) && reply?.data)
  return novel_id || id || novelId || null
}

/**
 * Creates something that must not exist twice. What was sent and not answered, or by a service that failed, may be there
 * all the same: it is looked for among what is new, at once and before it is sent again. Only a refusal and what
 * `isCreated` are answers.
 */
export function sendOnce<Body extends object, Row extends Data & { id: Id | null }, Data = any>({
  send,
  before,
  load,
  isFrom,
  isCreated = (reply) => createdIdIn(reply) !== null,
  identity = (body) => body,
  lookAgain = (_, look) => look(),
  former = null,
  keep = () => {},
}: Creation<Body, Row, Data>) {
  let unanswered = former

  async function findCreated(body: Body, known: string[]) {
    const reply = await load(body)
    if (!accepted(reply)) throw reply
    return rowsIn<Row>(reply.data ?? reply).find(
      (row) => isFrom(row, body) && !known.includes(String(row.id)),
    )
  }

  function note(next: Unanswered | null) {
    unanswered = next
    keep(next)
  }

  /** What is there although nobody has said so. */
  async function recover(body: Body): Promise<ApiReply<Data> | undefined> {
    const created = unanswered?.known && (await findCreated(body, unanswered.known))
    if (!created) return undefined
    note(null)
    return { code: 200, data: created }
  }

  async function sendAndLook(body: Body): Promise<ApiReply<Data>> {
    const sent = send(body)
    const isOpen = isUndecided(await outcomeOf(sent))
    const created = isOpen ? await recover(body).catch(() => undefined) : undefined
    return created ?? sent
  }

  const nameOf = (body: Body) => JSON.stringify(identity(body))
  async function create(body: Body): Promise<ApiReply<Data>> {
    const isNew = nameOf(body) !== unanswered?.body
    if (isNew) note({ body: nameOf(body), known: before()?.map(({ id }) => String(id)) ?? null })
    else {
      const created = await lookAgain(unanswered!.known, () => recover(body))
      if (created) return created
    }
    const reply = await sendAndLook(body).catch((failure) => {
      if (isNew && !isUndecided(failure)) note(null)
      throw failure
    })
    if (isRefused(reply) || (!isUndecided(reply) && isCreated(reply))) note(null)
    return reply
  }

  return Object.assign(create, {
    /** What has come of the same without an answer, for a page that opens again: nothing is sent. */
    find: async (body: Body) => (nameOf(body) === unanswered?.body ? recover(body) : undefined),
  })
}
