import { computed, shallowReactive } from 'vue'
import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import { networkText } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import type { ApiError } from '@/api/records/reply'
import type { WithdrawalRequest, WithdrawalRecord } from '@/api/records/wallet'
import { isSuccess, isRefused, readableReason } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import type { Message } from '@/components/wallet/message'
import { pendingRequestStore } from '@/components/wallet/pending-request-store'
import { readListPage } from '@/composables/list-page'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'

/** By user, until what came of it is told: whoever leaves while a withdrawal is being sent finds it again. */
const sending = shallowReactive(new Map<string, Promise<Message | undefined>>())

const unknown: Message = { text: '网络中断，请先查看提现记录，避免重复提现' }

/** How many there are tells whether another one was made; where nobody has counted them, the latest do. */
async function traceWithdrawals(): Promise<string[]> {
  const reply = await api.getWithdrawals({ page: 1, limit: 10 })
  if (isReplyLost(reply)) throw createApiError({ message: networkText, isReplyLost: true })
  const { rows, total } = readListPage<WithdrawalRecord>(reply)
  return total ? [String(total)] : rows.map(({ id }) => String(id))
}

/** Null where the service does not show them, which keeps nobody's money back. */
const knownWithdrawals = () =>
  traceWithdrawals().catch((failure) => {
    if (isReplyLost(failure)) throw failure
    return null
  })

const undecidedOf = (user: string) =>
  pendingRequestStore<WithdrawalRequest>(`sent_withdrawal:${user}`, traceWithdrawals)

/** What came of it. Without a decision, by a broken connection or a service that failed, it may exist all the same. */
const create = (withdrawal: WithdrawalRequest) =>
  api.createWithdrawal(withdrawal).then(
    (reply) => ({ reply, isDecided: isSuccess(reply) || isRefused(reply), isAnswered: true }),
    (failure: ApiError) => ({
      reply: failure.response?.data,
      isDecided: Boolean(failure.response && failure.response.status < 500),
      isAnswered: !isReplyLost(failure),
    }),
  )

const made = { text: '提现申请已提交', success: true }

function messageOf({ reply, isDecided }: Awaited<ReturnType<typeof create>>): Message {
  const success = isDecided && isSuccess(reply)
  const said = readableReason(reply)
  if (!said && !isDecided) return unknown
  return { text: said || (success ? made.text : '提现申请失败'), success }
}

const found: Message = { text: '上一笔提现已提交，请在提现记录中查看', success: true }

async function send(user: string, withdrawal: WithdrawalRequest, isWanted: StillWanted) {
  const undecided = undecidedOf(user)
  const known = await knownWithdrawals()
  if (!isWanted() || !hasLoginToken()) return undefined
  undecided.remember(withdrawal, known)
  const outcome = await create(withdrawal)
  if (outcome.isDecided) undecided.forget()
  // A service that has failed may have made it before.
  const mayLook = !outcome.isDecided && outcome.isAnswered && known
  const isMade = mayLook ? await undecided.isFound().catch(() => undefined) : undefined
  // That the login has ended is told by the login page.
  if (!hasLoginToken()) return undefined
  if (!outcome.isDecided && isMade === undefined) return unknown
  return isMade ? made : messageOf(outcome)
}

/** The withdrawal that the user has on its way, also from a page that was closed since. */
export function useSending() {
  const user = String(readUser()?.id ?? '')

  return {
    sending: computed(() => sending.get(user)),
    /** What there is to say about an earlier one, before another is thought of; rejects where its user wants no other. */
    findEarlier: (isWanted: StillWanted) =>
      undecidedOf(user)
        .findOrConfirmRetry(isWanted)
        .then(
          (isFound) => (isFound ? found : undefined),
          (failure) => {
            if (isReplyLost(failure)) return unknown
            throw failure
          },
        ),
    /** Pays out once, and resolves with what there is to say about it. */
    send(withdrawal: WithdrawalRequest, isWanted: StillWanted) {
      const sent = send(user, withdrawal, isWanted)
      sending.set(user, sent)
      return sent
    },
    noteTold: () => void sending.delete(user),
  }
}
