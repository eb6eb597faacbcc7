import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, isRefused, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { findOrConfirmRetry } from './find-or-confirm-retry'

/** A request without a reply, as it is stored on the device. */
export interface PendingCreation {
  /** The part of the request's body by which a retry is recognized, as JSON. See `retryKey`. */
  body: string
  /** The ids of the rows, such as comments, that existed before the request; null if they could not be loaded. */
  known: string[] | null
}

interface OnceSenderOptions<Body, Row, Data> {
  send: (body: Body) => Promise<ApiReply<Data>>
  /**
   * The rows, such as comments, that exist before the request is sent. If the list later contains another row, this
   * row is new. Null if the rows are not loaded.
   */
  existingRows: () => Row[] | null
  /** Loads the rows again, to look for the row that a request without a reply may have created. */
  loadRows: (body: Body) => Promise<ApiReply>
  isCreatedFrom: (row: Row, body: Body) => boolean
  /**
   * Whether the reply confirms that the request has created a row, such as a comment. By default, the reply has to
   * contain the id of the new row.
   */
  confirmsCreation?: (reply: ApiReply) => boolean
  /**
   * Returns the part of the body by which a retry of the same request is recognized. By default this is the whole
   * body.
   */
  retryKey?: (body: Body) => unknown
  /**
   * Called before a request is sent again because its reply was lost. By default, looks for the row, such as a
   * comment, that the first request may have created. If the app cannot look for it, the user decides whether to send
   * the request again. Only replace this function if a repeated request does no harm.
   */
  findBeforeRetry?: typeof findOrConfirmRetry
  /** The pending request that was stored before the app was closed: see `pendingOnDevice`. */
  pending?: PendingCreation | null
  storePending?: (pending: PendingCreation | null) => void
}

/** The service may store a title without the spaces around it, and null instead of an empty title. */
export const isSameTrimmed = (stored: string | null | undefined, sent: string) =>
  (stored ?? '').trim() === sent.trim()

/** Returns the id of the created row from the reply; null if the reply contains no id. */
export function createdIdIn(reply: ApiReply | undefined): Id | null {
  const { novel_id, id, novelId } = recordOrEmpty(isSuccess(reply) && reply?.data)
  return novel_id || id || novelId || null
}

/**
 * Returns a function that creates a row, such as a comment or a novel, without creating it twice.
 *
 * If the reply is lost or the service fails, the row may exist all the same, so the function loads the rows and looks
 * for it. If it is not found and the user tries again, the function looks once more before it sends the request
 * again. If it cannot look for the row, it asks the user first, and rejects with `cancelledText` if the user declines.
 */
export function createOnceSender<Body extends object, Row extends Data & { id: Id | null }, Data = any>({
  send,
  existingRows,
  loadRows,
  isCreatedFrom,
  confirmsCreation = (reply) => createdIdIn(reply) !== null,
  retryKey = (body) => body,
  findBeforeRetry = findOrConfirmRetry,
  pending = null,
  storePending = () => {},
}: OnceSenderOptions<Body, Row, Data>) {
  let lastPending = pending

  async function findNewRow(body: Body, existingIds: string[]) {
    const reply = await loadRows(body)
    if (!isSuccess(reply)) throw reply
    return rowsOrEmpty<Row>(reply.data ?? reply).find(
      (row) => isCreatedFrom(row, body) && !existingIds.includes(String(row.id)),
    )
  }

  function setPending(next: PendingCreation | null) {
    lastPending = next
    storePending(next)
  }

  /** Looks for the row that the pending request may have created, and returns it in place of the lost reply. */
  async function recoverReply(body: Body): Promise<ApiReply<Data> | undefined> {
    const created = lastPending?.known && (await findNewRow(body, lastPending.known))
    if (!created) return undefined
    setPending(null)
    return { code: 200, data: created }
  }

  async function sendAndRecover(body: Body): Promise<ApiReply<Data>> {
    const request = send(body)
    const mayBeCreated = isOutcomeUnknown(await outcomeOf(request))
    const recovered = mayBeCreated ? await recoverReply(body).catch(() => undefined) : undefined
    return recovered ?? request
  }

  const keyOf = (body: Body) => JSON.stringify(retryKey(body))
  async function create(body: Body): Promise<ApiReply<Data>> {
    const isNew = keyOf(body) !== lastPending?.body
    if (isNew) {
      const known = existingRows()?.map(({ id }) => String(id)) ?? null
      // Offline, the request cannot leave the phone. So the user is not asked before a retry.
      setPending(known || navigator.onLine ? { body: keyOf(body), known } : null)
    } else {
      const recovered = await findBeforeRetry(lastPending!.known, () => recoverReply(body))
      if (recovered) return recovered
    }
    const reply = await sendAndRecover(body).catch((failure) => {
      // If this was a retry (`isNew` is false), there was an earlier request whose reply was lost. That request may
      // have created the row, such as a comment. So it stays pending, and the next retry looks for the row again.
      if (isNew && !isOutcomeUnknown(failure)) setPending(null)
      throw failure
    })
    if (isRefused(reply) || (!isOutcomeUnknown(reply) && confirmsCreation(reply))) setPending(null)
    return reply
  }

  return Object.assign(create, {
    /**
     * Call this when the page opens again after a lost reply. Looks in the service's list for the row that the
     * request with this body may have created. Does not repeat the request.
     */
    findCreated: async (body: Body) => (keyOf(body) === lastPending?.body ? recoverReply(body) : undefined),
  })
}
