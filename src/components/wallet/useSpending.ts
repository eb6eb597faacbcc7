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

interface Spending<Body> {
  /** On the device. */
  storageName: string
  send: (body: Body) => Promise<ApiReply>
  /** The records that such a request leaves, by what tells them apart; rejects when they cannot be had. */
  loadRecordIds: (body: Body) => Promise<string[]>
  /** Its record stands before the service answers: where that has failed and left none, nothing was carried out. */
  isRecordedAtOnce?: boolean
  words: {
    successText: (data: Record<string, any>) => string
    refusalText: string
    /** It has certainly not been carried out. */
    noReplyText: string
    /** It may have been, and nobody can tell. */
    unknownOutcomeText: string
    /** An earlier one was, which is why this one was not sent. */
    earlier: string
  }
}

/** What the service says about it; nothing when neither it nor an earlier one was carried out. */
type Outcome = Record<string, any> | undefined

/** Those on their way, also from pages that were closed since. */
const running = shallowReactive(new Set<string>())

const count = ref(0)
/** Grows with everything that was spent: the page that did it may be closed, and another show the balance. */
export const spendingCount = readonly(count)

/** Spends points or pays money out, never twice by accident, and tells what has come of it wherever its user is by then. */
export function useSpending<Body extends object>({
  storageName,
  send,
  loadRecordIds,
  isRecordedAtOnce = false,
  words,
}: Spending<Body>) {
  const key = `${storageName}:${readUser()?.id ?? ''}`
  const undecided = pendingRequestStore(key, loadRecordIds)
  const isWanted = useStillWanted()
  const lookForIt = () => undecided.isFound().catch(() => undefined)

  /** That the login has ended is told by the login page. */
  const tell = (text: string) => void (hasLoginToken() && showAlert(text))

  async function run(body: Body): Promise<Outcome> {
    try {
      if (await undecided.findOrConfirmRetry(isWanted)) {
        tell(words.earlier)
        return {}
      }
    } catch (failure) {
      if (isReplyLost(failure as ApiError)) tell(words.unknownOutcomeText)
      return undefined
    }
    const known = await loadRecordIds(body).catch(() => null)
    if (!isWanted() || !hasLoginToken()) return undefined
    undecided.remember(body, known)
    const sent = send(body)
    const checkDone = async () => {
      const isFound = known ? await lookForIt() : undefined
      if (isFound === false && isRecordedAtOnce && !isReplyLost(await outcomeOf(sent))) undecided.forget()
      return isFound
    }
    const reply = await reportOutcome(sent, {
      ...words,
      successText: undefined,
      checkDone,
      showMessage: showAlert,
    })
    if (!isOutcomeUnknown(await outcomeOf(sent))) undecided.forget()
    if (!reply) return undefined
    const data = recordOrEmpty(reply.data)
    tell(words.successText(data))
    return data
  }

  return {
    busy: computed(() => running.has(key)),
    async spend(body: Body): Promise<Outcome> {
      if (running.has(key)) return undefined
      running.add(key)
      const outcome = await run(body).finally(() => running.delete(key))
      if (outcome) count.value++
      return outcome
    },
  }
}
