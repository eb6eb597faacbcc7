import { ref } from 'vue'
import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, readableReason, recordOrEmpty, replyText } from '@/api/replies'
import { isChirpOrderNo } from '@/components/payment/order-api'
import { showToast } from '@/platform/dialogs'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showAlert } from '@/shell/dialogs'
import { readUser } from '@/shell/session'

/** The last 啾币 order that is not known to be credited. It outlives the page and the app. */
export function usePendingOrder() {
  const orderNo = ref('')
  const status = ref('')
  const checking = ref(false)

  /**
   * Everybody has their own: another account on this phone never sees it. An order that arrives after its buyer's login
   * has ended is still theirs.
   */
  let owner: Id = ''
  const key = () => `pending_chirp_order:${(owner = readUser()?.id ?? owner)}`

  function read() {
    const stored = getStorage(key())
    const found = isChirpOrderNo(stored) ? stored : ''
    if (found !== orderNo.value) status.value = ''
    orderNo.value = found
  }

  function remember(text: string) {
    orderNo.value = isChirpOrderNo(text) ? text : ''
    status.value = ''
    try {
      if (orderNo.value) setStorage(key(), orderNo.value)
      else removeStorage(key())
    } catch {
      // On a full device it is known as long as the page is open.
    }
  }
  const forget = () => remember('')

  async function check() {
    if (checking.value) return
    const asked = orderNo.value
    checking.value = true
    // The service may refuse with a status of its own; whatever else stands in between knows nothing of orders.
    const reply: ApiReply | null = await api
      .queryChirpPaymentStatus(asked)
      .catch((failure) => (!isReplyLost(failure) && readableReason(failure) ? failure : null))
    checking.value = false
    if (orderNo.value !== asked) return
    const { status: state, coins } = recordOrEmpty(reply?.data)
    if (isSuccess(reply) && state === 'paid') {
      forget()
      void showAlert(`已到账 ${coins ?? ''} 啾币`)
    } else if (isSuccess(reply)) {
      status.value = '等待支付确认'
      showToast('还没有到账，请稍后再查询')
    } else if (Number(reply?.code) === 404) {
      forget()
      void showAlert(replyText(reply, '充值单不存在'))
    } else status.value = replyText(reply, '暂时无法查询到账')
  }

  return { orderNo, status, checking, read, remember, forget, check }
}
