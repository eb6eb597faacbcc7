import { ref } from 'vue'
import { recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onAppEvent } from '@/platform/events'
import { apiRequest } from '../request'
import { session } from '../session'

/**
 * How many 啾币 (coins for gifts and bounties) the user can spend, as a text for the page. If the number is not known,
 * the text says why.
 */
export function useCoinBalance() {
  const balanceText = ref('读取中…')
  const ifNewest = useNewestRequest()

  async function refreshChirpBalance() {
    const { token } = session
    balanceText.value = token ? '读取中…' : '登录后查看'
    const load = async () =>
      token && recordOrEmpty(await apiRequest('chirp_wallet', 'balance').catch(() => null))
    const wallet = await ifNewest(load())
    if (wallet && token === session.token) balanceText.value = String(wallet.available ?? '') || '暂不可用'
  }

  onAppEvent('loginSuccess', refreshChirpBalance)

  return { balanceText, refreshChirpBalance }
}
