import { computed, shallowReactive } from 'vue'
import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import { networkText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import type { ApiError } from '@/api/records/reply'
import type { WithdrawalRequest, WithdrawalRecord } from '@/api/records/wallet'
import { isSuccess, isRefused, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import type { Message } from '@/components/wallet/message'
import { pendingRequestStore } from '@/components/wallet/pending-request-store'
import { readListPage } from '@/composables/list-page'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'

/**
 * For each user id, the message that tells the user whether the last withdrawal has succeeded. It is a promise,
 * because the withdrawal may still be running. It stays here until the user has seen it, even if the page was closed.
 */
const outcomeByUser = shallowReactive(new Map<string, Promise<Message | undefined>>())

const outcomeUnknownMessage: Message = { text: '网络中断，请先查看提现记录，避免重复提现' }

/**
 * Returns data that changes when the user has a new withdrawal: the total number of withdrawals or, if the service
 * does not count them, the ids of the latest ones. Comparing it with a later result shows whether a withdrawal was
 * created.
 */
async function loadWithdrawalSnapshot(): Promise<string[]> {
  const reply = await api.getWithdrawals({ page: 1, limit: 10 })
  if (isReplyLost(reply)) throw createApiError({ message: networkText, isReplyLost: true })
  const { rows, total } = readListPage<WithdrawalRecord>(reply)
  return total ? [String(total)] : rows.map(({ id }) => String(id))
}

/**
 * Loads the user's latest withdrawals, so that a new one can be recognised later. Resolves with null if the service
 * refuses to list them: the new withdrawal can be sent all the same. Rejects if the service cannot be reached.
 */
const loadWithdrawalSnapshotIfAllowed = () =>
  loadWithdrawalSnapshot().catch((failure) => {
    if (isReplyLost(failure)) throw failure
    return null
  })

/** Stores the user's last withdrawal on the device until the app knows whether the service has created it. */
const pendingWithdrawalOf = (userId: string) =>
  pendingRequestStore<WithdrawalRequest>(`sent_withdrawal:${userId}`, loadWithdrawalSnapshot)

/**
 * Sends a withdrawal. `isOutcomeKnown` is true if the service has clearly accepted or refused it. After a lost reply
 * or a server error it is false: the withdrawal may have been created all the same.
 */
const create = (withdrawal: WithdrawalRequest) =>
  api.createWithdrawal(withdrawal).then(
    (reply) => ({ reply, isOutcomeKnown: isSuccess(reply) || isRefused(reply), hasReply: true }),
    (failure: ApiError) => ({
      reply: failure.response?.data,
      isOutcomeKnown: Boolean(failure.response && failure.response.status < 500),
      hasReply: !isReplyLost(failure),
    }),
  )

const successMessage = { text: '提现申请已提交', success: true }

function messageOf({ reply, isOutcomeKnown }: Awaited<ReturnType<typeof create>>): Message {
  const success = isOutcomeKnown && isSuccess(reply)
  const reason = readableReason(reply)
  if (!reason && !isOutcomeKnown) return outcomeUnknownMessage
  return { text: reason || (success ? successMessage.text : '提现申请失败'), success }
}

const earlierFoundMessage: Message = { text: '上一笔提现已提交，请在提现记录中查看', success: true }

async function send(userId: string, withdrawal: WithdrawalRequest, isWanted: IsWanted) {
  const pendingWithdrawal = pendingWithdrawalOf(userId)
  const snapshot = await loadWithdrawalSnapshotIfAllowed()
  if (!isWanted() || !hasLoginToken()) return undefined
  // Store the withdrawal before it is sent. If the reply is lost, the app can find out later whether it was created,
  // even after a restart.
  pendingWithdrawal.remember(withdrawal, snapshot)
  const outcome = await create(withdrawal)
  // An accepted withdrawal stays on the device until the user has seen the message, because the app may close before.
  if (outcome.isOutcomeKnown && !isSuccess(outcome.reply)) pendingWithdrawal.forget()
  // After a server error, check whether the withdrawal was created before the error. After a lost reply the service
  // may still be working on it, so the user is asked to look at the list of withdrawals later.
  const canCheck = !outcome.isOutcomeKnown && outcome.hasReply && snapshot
  const isCreated = canCheck ? await pendingWithdrawal.wasCarriedOut().catch(() => undefined) : undefined
  // The user needs no message if the login has expired: the login page has opened and says so.
  if (!hasLoginToken()) return undefined
  if (!outcome.isOutcomeKnown && isCreated === undefined) return outcomeUnknownMessage
  return isCreated ? successMessage : messageOf(outcome)
}

/**
 * Sends the withdrawals of the signed-in user, and remembers the last one until the user has seen its outcome, even
 * if the page was closed meanwhile.
 */
export function useWithdrawalSending() {
  const userId = String(readUser()?.id ?? '')

  return {
    /**
     * The message that tells the user whether the last withdrawal has succeeded. It is a promise, because the
     * withdrawal may still be running. Undefined once the user has seen the message.
     */
    awaitedOutcome: computed(() => outcomeByUser.get(userId)),
    /**
     * Call this before a new withdrawal, because the last one may have been created although its reply was lost.
     * Resolves with a message if the new one must not be sent, otherwise with undefined. If the app cannot tell, it
     * asks the user, and rejects if the user declines.
     */
    checkEarlierWithdrawal: (isWanted: IsWanted) =>
      pendingWithdrawalOf(userId)
        .checkLastRequest(isWanted)
        .then(
          (isFound) => (isFound ? earlierFoundMessage : undefined),
          (failure) => {
            if (isReplyLost(failure)) return outcomeUnknownMessage
            throw failure
          },
        ),
    /**
     * Sends a withdrawal. Resolves with the message about its outcome, or with undefined if the page was closed
     * before the request was sent, or if the login has expired.
     */
    send(withdrawal: WithdrawalRequest, isWanted: IsWanted) {
      const outcome = send(userId, withdrawal, isWanted)
      outcomeByUser.set(userId, outcome)
      return outcome
    },
    /** Call this when the user is told that the last withdrawal was accepted. */
    forgetAccepted: () => pendingWithdrawalOf(userId).forget(),
    /** Call this when the outcome of the last withdrawal is shown to the user. */
    forgetOutcome: () => void outcomeByUser.delete(userId),
  }
}
