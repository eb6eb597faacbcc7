import { ref } from 'vue'
import { recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onAppEvent } from '@/platform/events'
import { serviceRequest } from '../request'
import { session } from '../session'

/** What stands where a user reads how many 啾币 they can spend. */
export function useChirpBalance() {
  const balance = ref('读取中…')
  const newest = useNewestRequest()

  async function refreshChirpBalance() {
    const { token } = session
    balance.value = token ? '读取中…' : '登录后查看'
    const ask = async () =>
      token && recordOrEmpty(await serviceRequest('chirp_wallet', 'balance').catch(() => null))
    const told = await newest(ask())
    if (told && token === session.token) balance.value = String(told.available ?? '') || '暂不可用'
  }

  onAppEvent('loginSuccess', refreshChirpBalance)

  return { balance, refreshChirpBalance }
}
