import { ref, shallowRef } from 'vue'
import { describeLoadFailure } from '@/api/load-failure'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { useNewestRequest } from './useNewestRequest'

/**
 * A value that is loaded from the service, such as a balance. `value` is undefined until the first `load` succeeds.
 * If a later `load` fails, the old value stays.
 *
 *     const { value: cards, failed, load } = useRemoteValue(api.getBankCards, (data) => listOrEmpty<BankCard>(data))
 */
export function useRemoteValue<T, Data = any>(
  request: () => Promise<ApiReply<Data>>,
  read: (data: Data, previous?: T) => T,
) {
  const value = shallowRef<T>()
  const loading = ref(false)
  const failed = ref(false)
  const failure = ref({ reason: '', isFinal: false })
  const ifNewest = useNewestRequest()

  /**
   * Resolves with true if `value` is up to date. The reply is ignored if the page was closed or the value is being
   * loaded again. `value` is still the old one then, so `load` resolves with false, although `failed` is not set.
   */
  async function load(): Promise<boolean> {
    loading.value = true
    failed.value = false
    const reply = await ifNewest(request().catch((error) => error as ApiReply))
    if (reply === undefined) return false
    loading.value = false
    failed.value = !isSuccess(reply)
    failure.value = failed.value ? describeLoadFailure(reply) : { reason: '', isFinal: false }
    if (!failed.value) value.value = read(reply.data, value.value)
    return !failed.value
  }

  /**
   * Sets a value that the page already knows, for example after the user has changed it. If the value is being loaded
   * at this time, the reply is ignored, because it may still contain the old value.
   */
  function setValue(next: T) {
    void ifNewest(Promise.resolve())
    loading.value = failed.value = false
    value.value = next
  }

  const clear = () => void (value.value = undefined)

  // Try again after a login: the request may have failed because the old login had expired.
  onAppEvent('loginSuccess', () => {
    if (failed.value) void load()
  })

  return { value, loading, failed, failure, load, setValue, clear }
}
