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
  /** Called when the service has accepted a withdrawal. */
  onSent: () => void
}

/**
 * Withdraws money to a bank card. `submit` first asks the service whether the withdrawal is allowed. If the service
 * wants to check the user's identity, `asksIdentity` becomes true: the user enters an ID card number, which `verify`
 * sends, and then submits the withdrawal again. Only one of these requests runs at a time.
 */
export function useWithdrawal({ showMessage, onSent }: Listener) {
  const { lastOutcome, checkEarlierWithdrawal, send, clearSent } = useWithdrawalSending()
  const isWanted = useStillWanted()
  const checking = ref(false)
  const asksIdentity = ref(false)
  const busy = computed(() => checking.value || Boolean(lastOutcome.value))

  /**
   * Runs a step of a withdrawal, such as the identity check, and shows the message that it resolves with. If the user
   * has left the page meanwhile, the message is dropped. Only the outcome of a sent withdrawal is kept, and shown
   * when the page opens again.
   */
  async function runAndShowMessage(step: () => Promise<Message | undefined>, failureText: string) {
    checking.value = true
    const message = await step().catch((failure): Message | undefined =>
      failure.message === cancelledText ? undefined : { text: readableReason(failure) || failureText },
    )
    checking.value = false
    if (!isWanted()) return
    clearSent()
    if (message && hasLoginToken()) showMessage(message)
  }

  /** Like `runAndShowMessage`, but ignores a second tap, which may come before the button is rendered as disabled. */
  const runIfIdle: typeof runAndShowMessage = async (step, failureText) => {
    if (!busy.value) await runAndShowMessage(step, failureText)
  }

  /**
   * Waits for the outcome of a withdrawal, and calls `onSent` if the service has accepted it. Also used for a
   * withdrawal that was still being sent when the user left the page.
   */
  async function finishWithdrawal(sent: Promise<Message | undefined>) {
    const message = await sent
    if (message?.success && isWanted()) onSent()
    return message
  }
  if (lastOutcome.value) void runAndShowMessage(() => finishWithdrawal(lastOutcome.value!), '提现申请失败')

  const submit = (withdrawal: WithdrawalRequest) =>
    runIfIdle(async () => {
      const earlierMessage = await finishWithdrawal(checkEarlierWithdrawal(isWanted))
      if (earlierMessage) return earlierMessage
      const reply = await api.precheckWithdrawal(withdrawal)
      if (!isSuccess(reply)) return { text: replyText(reply, '暂时无法办理提现') }
      if (!isWanted()) return undefined
      asksIdentity.value = Boolean(recordOrEmpty(reply.data).requires_verification)
      return asksIdentity.value ? undefined : finishWithdrawal(send(withdrawal, isWanted))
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
