import { computed, readonly, ref, shallowReactive } from 'vue'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { recordOrEmpty } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import { reportOutcome } from '@/shell/report-outcome'
import { pendingRequestStore } from './pending-request-store'

interface SpendingOptions<Body> {
  /** The last request is stored on the device under this name, for each user separately. */
  storageName: string
  send: (body: Body) => Promise<ApiReply>
  /**
   * Loads the ids of the records that this kind of request creates, for example orders. Rejects if they cannot be
   * loaded.
   */
  loadRecordIds: (body: Body) => Promise<string[]>
  /**
   * Set this if the service always creates the record of a request, such as an order, before it replies. An error
   * without a new record then means that nothing was spent, so the user can try again without a warning.
   */
  isRecordedAtOnce?: boolean
  texts: {
    successText: (data: Record<string, any>) => string
    refusalText: string
    /** Shown if no reply has arrived, but the app has found out that nothing was spent. */
    noReplyText: string
    /** Shown if it is unknown whether the request was carried out. */
    unknownOutcomeText: string
    /**
     * Shown if the user tries again after a lost reply, and the app finds that the first request was successful.
     * Nothing is sent then.
     */
    earlierSuccessText: string
  }
}

/**
 * The data of the reply. An empty record if the reply was lost, but the app has found that the request was
 * successful. Undefined if the request has failed, or if the app cannot find out whether it was successful.
 */
type Outcome = Record<string, any> | undefined

/**
 * The storage keys of the requests that are being sent. They stand outside of the pages, because a request continues
 * after its page was closed. Until it has ended, the user cannot send the same kind of request again.
 */
const runningKeys = shallowReactive(new Set<string>())

const spendingCount = ref(0)
/**
 * How many times the user has spent points or withdrawn money since the app was opened. Pages watch this number to
 * load the balance again, also if another page has changed it.
 */
export const successfulSpendingCount = readonly(spendingCount)

/**
 * Spends points or withdraws money, and tells the user how that ended, even if the page was closed meanwhile. If the
 * reply to the last request was lost, first finds out whether the service has carried it out, so that nothing is
 * spent twice by accident.
 */
export function useSpending<Body extends object>({
  storageName,
  send,
  loadRecordIds,
  isRecordedAtOnce = false,
  texts,
}: SpendingOptions<Body>) {
  const key = `${storageName}:${readUser()?.id ?? ''}`
  const pendingRequest = pendingRequestStore(key, loadRecordIds)
  const isWanted = useStillWanted()
  const wasCarriedOut = () => pendingRequest.wasCarriedOut().catch(() => undefined)

  /** Shows `text` to the user, unless the login has expired: the login page has then opened and says why. */
  function alertUnlessSignedOut(text: string) {
    if (hasLoginToken()) void showAlert(text)
  }

  async function run(body: Body): Promise<Outcome> {
    try {
      if (await pendingRequest.checkLastRequest(isWanted)) {
        pendingRequest.forget()
        alertUnlessSignedOut(texts.earlierSuccessText)
        return {}
      }
    } catch (failure) {
      if (isReplyLost(failure as ApiError)) alertUnlessSignedOut(texts.unknownOutcomeText)
      return undefined
    }
    const existingIds = await loadRecordIds(body).catch(() => null)
    if (!isWanted() || !hasLoginToken()) return undefined
    pendingRequest.remember(body, existingIds)
    const sending = send(body)
    const checkDone = async () => {
      const isDone = existingIds ? await wasCarriedOut() : undefined
      if (isDone === false && isRecordedAtOnce && !isReplyLost(await outcomeOf(sending)))
        pendingRequest.forget()
      return isDone
    }
    const reply = await reportOutcome(sending, {
      ...texts,
      successText: undefined,
      checkDone,
      showMessage: showAlert,
    })
    if (reply || !isOutcomeUnknown(await outcomeOf(sending))) pendingRequest.forget()
    if (!reply) return undefined
    const data = recordOrEmpty(reply.data)
    alertUnlessSignedOut(texts.successText(data))
    return data
  }

  return {
    busy: computed(() => runningKeys.has(key)),
    async spend(body: Body): Promise<Outcome> {
      if (runningKeys.has(key)) return undefined
      runningKeys.add(key)
      const outcome = await run(body).finally(() => runningKeys.delete(key))
      if (outcome) spendingCount.value++
      return outcome
    },
  }
}
