import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { cancelledText } from '@/api/failure-keywords'
import type { WithdrawalRequest } from '@/api/records/wallet'
import { isSuccess, readableReason, recordOrEmpty, replyText } from '@/api/replies'
import type { Message } from '@/components/wallet/message'
import { useStillWanted } from '@/composables/useStillWanted'
import { hasLoginToken } from '@/shell/login-gates'
import { useSending } from './send-withdrawal'

interface Listener {
  tell: (message: Message) => void
  /** The service has taken a withdrawal. */
  onSent: () => void
}

/** One step at a time: the service looks at the withdrawal, may ask who the card belongs to, and pays it out. */
export function useWithdrawal({ tell, onSent }: Listener) {
  const { sending, findEarlier, send, noteTold } = useSending()
  const isWanted = useStillWanted()
  const checking = ref(false)
  const asksIdentity = ref(false)
  const busy = computed(() => checking.value || Boolean(sending.value))

  async function run(step: () => Promise<Message | undefined>, failed: string) {
    checking.value = true
    const message = await step().catch((failure): Message | undefined =>
      failure.message === cancelledText ? undefined : { text: readableReason(failure) || failed },
    )
    checking.value = false
    if (!isWanted()) return
    noteTold()
    if (message && hasLoginToken()) tell(message)
  }

  /** A second tap may come before the button is drawn as disabled. */
  const next: typeof run = async (step, failed) => {
    if (!busy.value) await run(step, failed)
  }

  /** Also for one that was sent from here before the page was closed. */
  async function follow(sent: Promise<Message | undefined>) {
    const message = await sent
    if (message?.success && isWanted()) onSent()
    return message
  }
  if (sending.value) void run(() => follow(sending.value!), '提现申请失败')

  const submit = (withdrawal: WithdrawalRequest) =>
    next(async () => {
      const earlier = await follow(findEarlier(isWanted))
      if (earlier) return earlier
      const reply = await api.precheckWithdrawal(withdrawal)
      if (!isSuccess(reply)) return { text: replyText(reply, '暂时无法办理提现') }
      if (!isWanted()) return undefined
      asksIdentity.value = Boolean(recordOrEmpty(reply.data).requires_verification)
      return asksIdentity.value ? undefined : follow(send(withdrawal, isWanted))
    }, '提现申请失败')

  const verify = (withdrawal: WithdrawalRequest, id_card: string) =>
    next(async () => {
      const reply = await api.verifyWithdrawal({ ...withdrawal, id_card })
      if (!isSuccess(reply)) return { text: replyText(reply, '提现核验失败') }
      asksIdentity.value = false
      return { text: '核验通过，请确认提现', success: true }
    }, '提现核验失败')

  return reactive({ busy, asksIdentity, submit, verify })
}
