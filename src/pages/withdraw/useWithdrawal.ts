import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { cancelledText } from '@/api/failure-keywords'
import type { WithdrawalRequest } from '@/api/records/wallet'
import { isSuccess, readableReason, recordOrEmpty, replyText } from '@/api/replies'
import type { Message } from '@/components/wallet/message'
import { useStillWanted } from '@/composables/useStillWanted'
import { hasLoginToken } from '@/shell/login-gates'
import { useWithdrawalSending } from './send-withdrawal'

interface Listener {
  showMessage: (message: Message) => void
  onAccepted: () => void
}

/**
 * Withdraws money to a bank card. `submit` first asks the service whether the withdrawal is allowed. If
 * `asksIdentity` becomes true, the user has to enter an ID card number. Send it with `verify`. After that, the user
 * has to tap the button for the withdrawal again.
 */
export function useWithdrawal({ showMessage, onAccepted }: Listener) {
  const { awaitedOutcome, checkEarlierWithdrawal, send, forgetAccepted, forgetOutcome } =
    useWithdrawalSending()
  const isWanted = useStillWanted()
  const isStepRunning = ref(false)
  const asksIdentity = ref(false)
  const busy = computed(() => isStepRunning.value || Boolean(awaitedOutcome.value))

  /**
   * Runs a step of a withdrawal, such as the identity check, and shows the message that it resolves with. If the user
   * has left the page meanwhile, the message is dropped. Only the outcome of a sent withdrawal is kept, and shown
   * when the page opens again.
   */
  async function runAndShowMessage(step: () => Promise<Message | undefined>, failureText: string) {
    isStepRunning.value = true
    const message = await step().catch((failure): Message | undefined =>
      failure.message === cancelledText ? undefined : { text: readableReason(failure) || failureText },
    )
    isStepRunning.value = false
    if (!isWanted()) return
    forgetOutcome()
    if (message && hasLoginToken()) showMessage(message)
  }

  /** Like `runAndShowMessage`, but ignores a second tap, which may come before the button is rendered as disabled. */
  const runIfIdle: typeof runAndShowMessage = async (step, failureText) => {
    if (!busy.value) await runAndShowMessage(step, failureText)
  }

  /**
   * Waits for the outcome of a withdrawal, and calls `onAccepted` if the service has accepted it. Also used for a
   * withdrawal that was still being sent when the user left the page.
   */
  async function awaitOutcome(outcome: Promise<Message | undefined>) {
    const message = await outcome
    if (message?.success && isWanted()) {
      forgetAccepted()
      onAccepted()
    }
    return message
  }
  if (awaitedOutcome.value) void runAndShowMessage(() => awaitOutcome(awaitedOutcome.value!), '提现申请失败')

  const submit = (withdrawal: WithdrawalRequest) =>
    runIfIdle(async () => {
      const earlierMessage = await awaitOutcome(checkEarlierWithdrawal(isWanted))
      if (earlierMessage) return earlierMessage
      const reply = await api.precheckWithdrawal(withdrawal)
      if (!isSuccess(reply)) return { text: replyText(reply, '暂时无法办理提现') }
      if (!isWanted()) return undefined
      asksIdentity.value = Boolean(recordOrEmpty(reply.data).requires_verification)
      return asksIdentity.value ? undefined : awaitOutcome(send(withdrawal, isWanted))
    }, '提现申请失败')

  const verify = (withdrawal: WithdrawalRequest, id_card: string) =>
    runIfIdle(async () => {
      const reply = await api.verifyWithdrawal({ ...withdrawal, id_card })
      if (!isSuccess(reply)) return { text: replyText(reply, '提现核验失败') }
      asksIdentity.value = false
      return { text: '核验通过，请确认提现', success: true }
    }, '提现核验失败')

  return reactive({ busy, asksIdentity, submit, verify })
}
