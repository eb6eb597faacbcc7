import type { IsWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import { recordOrEmpty } from '@/api/replies'
import { showModal } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

export interface PaidRequestOptions {
  /** What is paid for, such as `cover`. Two requests with the same `kind` and `subject` count as the same request. */
  kind: string
  /** The id of what the result is for, such as a work or a chapter. */
  subject: Id
  isWanted: IsWanted
  /**
   * Called right before the request is sent. Returns which results exist by then, for example the id of the newest
   * one, so that a new result can be recognized later. The value is stored on the device: return ids rather than
   * whole records.
   */
  snapshot?: () => unknown
  /**
   * Whether the page can still show the result when the reply arrives. If not, the request stays pending on the
   * device, and the page looks for the result when it opens again. Leave this option out if your page stores the
   * result even after it was closed.
   */
  canShowResult?: IsWanted
  /** The dialog that asks whether to send the request again. Only needed if the usual text does not fit. */
  retryQuestion?: { title: string; content: string; confirmText: string }
}

/** A request that was sent and has no reply yet, as it is stored on the device. */
interface PendingRequest {
  /** The time when the request was sent, in milliseconds since 1970. Each request has a different time. */
  at: number
  /** The value that `snapshot` returned: it tells which results existed before this request. */
  known?: unknown
}

const minuteMs = 60_000
const dayMs = 24 * 60 * minuteMs
/**
 * The service may work on a request for this long. If the user tries again within this time, they are asked first,
 * because they may be charged twice.
 */
const maxWorkTimeMs = 30 * minuteMs
/** Whenever a request is stored, pending requests that are older than this are deleted from the device. */
const storageTimeMs = 30 * dayMs

const usualRetryQuestion = {
  title: '提示',
  content: '上次没有收到结果，可能仍在生成，也可能已经扣费。再次生成会另外扣费。',
  confirmText: '仍要生成',
}

/**
 * Reads and writes the pending requests (sent, but without a reply) for one result, such as the cover of one work.
 * The oldest request comes first.
 *
 * The storage key contains the id of the user who is signed in when this function is called. If another user signs in
 * before the reply arrives, the request is still found under the first user's id.
 */
function createPendingStore(kindAndSubject: string) {
  const key = `unanswered_orders:${readUser()?.id ?? ''}`
  const readAll = (): Record<string, PendingRequest[]> => recordOrEmpty(getStorage(key))
  const read = () => readAll()[kindAndSubject] ?? []

  function write(requests: PendingRequest[]) {
    const isRecent = ([, requests]: [string, PendingRequest[]]) =>
      Date.now() - (requests.at(-1)?.at ?? 0) < storageTimeMs
    try {
      setStorage(
        key,
        Object.fromEntries(Object.entries({ ...readAll(), [kindAndSubject]: requests }).filter(isRecent)),
      )
    } catch {
      // If the device is full, the request is sent without being remembered.
    }
  }
  return { read, write }
}

/**
 * Remembers a paid request on the device until the service replies. If the reply is lost, the app can then look for
 * the result instead of charging the user again.
 *
 * Pass the returned value to the API call in place of `isWanted`. The call then runs `markSent` right before it sends
 * the request. If you send the request in another way, call `markSent` yourself.
 */
export function createPaidRequest({
  kind,
  subject,
  isWanted,
  snapshot,
  canShowResult = () => true,
  retryQuestion = usualRetryQuestion,
}: PaidRequestOptions) {
  const pendingStore = createPendingStore(`${kind}:${subject}`)
  let sentRequest: PendingRequest | undefined
  const isThisRequest = ({ at }: PendingRequest) => at === sentRequest?.at

  return Object.assign(() => isWanted(), {
    /** Call this right before the request is sent. Does nothing offline, where no request can leave the phone. */
    markSent() {
      if (!navigator.onLine || sentRequest) return
      const earlier = pendingStore.read()
      // The time `at` is used to find this request again, so no two requests may have the same time.
      const at = Math.max(Date.now(), (earlier.at(-1)?.at ?? 0) + 1)
      sentRequest = { at, known: snapshot?.() }
      pendingStore.write([...earlier, sentRequest])
    },
    /**
     * Call this when the service has replied, so that this request is no longer pending.
     *
     * After a success, earlier requests for the same result are removed too, because the user now has the result,
     * such as a cover. After a refusal they stay pending, because their results may still be found.
     */
    markReplied(hasSucceeded: boolean) {
      if (sentRequest && (!hasSucceeded || canShowResult()))
        pendingStore.write(
          pendingStore
            .read()
            .filter((other) => !isThisRequest(other) && !(hasSucceeded && other.at < sentRequest!.at)),
        )
      sentRequest = undefined
    },
    /** Whether this request was sent and has no reply yet. */
    isPending: () => sentRequest !== undefined,
    /**
     * The oldest request for the same result, such as the cover of this work, that has no reply yet. It may have been
     * sent before a restart of the app.
     */
    oldestPending: (): PendingRequest | undefined => pendingStore.read()[0],
    /**
     * Returns false if `snapshot` could not tell which results existed before the request. An old result could then
     * be mistaken for the new one.
     */
    canRecognizeResult: () => !snapshot || sentRequest?.known !== undefined,
    /** Call this when the result of a pending request was found. */
    clearPending: () => pendingStore.write([]),
    /**
     * If an earlier request for the same result may still be running, asks the user whether to send and pay for
     * another one. Returns false if the user would rather wait.
     */
    async confirmRetry(): Promise<boolean> {
      const last = pendingStore.read().at(-1)
      if (!last || Date.now() - last.at > maxWorkTimeMs) return true
      const answer = await showModal({
        ...retryQuestion,
        cancelText: '再等等',
        closesOnOutsideTap: true,
        isWanted,
      })
      return answer.confirm
    },
  })
}

export type PaidRequest = ReturnType<typeof createPaidRequest>

/**
 * Whether a request with this `kind` (such as `cover`) and `subject` (such as the id of a work) was sent and has no
 * reply yet.
 */
export const hasPendingRequest = (options: Pick<PaidRequestOptions, 'kind' | 'subject'>) =>
  createPaidRequest({ ...options, isWanted: () => false }).oldestPending() !== undefined
