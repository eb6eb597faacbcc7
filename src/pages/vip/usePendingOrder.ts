import { ref } from 'vue'
import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, readableReason, recordOrEmpty, replyText } from '@/api/replies'
import { isCoinOrderNo } from '@/components/payment/order-api'
import { showToast } from '@/platform/dialogs'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showAlert } from '@/shell/dialogs'
import { readUser } from '@/shell/session'

/**
 * The last order of 啾币 (coins for gifts) whose payment has not been confirmed. Its number is stored on the device, so
 * that the user can check the payment later, even after a restart of the app.
 */
export function usePendingOrder() {
  const orderNo = ref('')
  const statusText = ref('')
  const checking = ref(false)

  /**
   * The id of the user who owns the order. It is part of the storage key, so that other accounts on this phone do not
   * see the order.
   *
   * The id is kept in this variable because the login may expire while an order is being created. The order number is
   * then still stored for the user who has made the order.
   */
  let ownerId: Id = ''
  const key = () => `pending_chirp_order:${(ownerId = readUser()?.id ?? ownerId)}`

  function restore() {
    const stored = getStorage(key())
    const storedOrderNo = isCoinOrderNo(stored) ? stored : ''
    if (storedOrderNo !== orderNo.value) statusText.value = ''
    orderNo.value = storedOrderNo
  }

  function remember(newOrderNo: string) {
    orderNo.value = isCoinOrderNo(newOrderNo) ? newOrderNo : ''
    statusText.value = ''
    try {
      if (orderNo.value) setStorage(key(), orderNo.value)
      else removeStorage(key())
    } catch {
      // If the device's storage is full, the app forgets the order number when the page closes.
    }
  }
  const forget = () => remember('')

  async function check() {
    if (checking.value) return
    const checkedOrderNo = orderNo.value
    checking.value = true
    // An error with a reason in Chinese is a refusal of the service, such as 404 for an unknown order. Any other
    // error, such as a lost reply, says nothing about the order.
    const reply: ApiReply | null = await api
      .queryChirpPaymentStatus(checkedOrderNo)
      .catch((failure) => (!isReplyLost(failure) && readableReason(failure) ? failure : null))
    checking.value = false
    if (orderNo.value !== checkedOrderNo) return
    const { status: state, coins } = recordOrEmpty(reply?.data)
    if (isSuccess(reply) && state === 'paid') {
      forget()
      void showAlert(`已到账 ${coins ?? ''} 啾币`)
    } else if (isSuccess(reply)) {
      statusText.value = '等待支付确认'
      showToast('还没有到账，请稍后再查询')
    } else if (Number(reply?.code) === 404) {
      forget()
      void showAlert(replyText(reply, '充值单不存在'))
    } else statusText.value = replyText(reply, '暂时无法查询到账')
  }

  return { orderNo, statusText, checking, restore, remember, forget, check }
}
