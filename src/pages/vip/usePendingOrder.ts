import { ref } from 'vue'
import { api } from '@/api'
import { accepted, recordIn, replyText } from '@/api/replies'
import { isChirpOrderNo } from '@/components/payment/order-ways'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { showAlert } from '@/shell/dialogs'
import { readUser } from '@/shell/session'

/** Everybody has their own: another account on this phone never sees it. */
const key = () => `pending_chirp_order:${readUser()?.id ?? ''}`

/** The last 啾币 order that is not known to be credited. It outlives the page and the app. */
export function usePendingOrder() {
  const orderNo = ref('')
  const status = ref('')
  const checking = ref(false)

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
    // A refusal may come with a status of its own.
    const reply = await api.queryChirpPaymentStatus(asked).catch((failure) => failure.response?.data)
    checking.value = false
    if (orderNo.value !== asked) return
    const { status: state, coins } = recordIn(reply?.data)
    if (accepted(reply) && state === 'paid') {
      forget()
      void showAlert(`已到账 ${coins} 啾币`)
    } else if (accepted(reply)) status.value = '等待支付确认'
    else if (Number(reply?.code) === 404) {
      forget()
      void showAlert(replyText(reply, '充值单不存在'))
    } else status.value = replyText(reply, '暂时无法查询到账')
  }

  return { orderNo, status, checking, read, remember, forget, check }
}
