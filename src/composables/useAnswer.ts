import { ref, shallowRef } from 'vue'
import { whyMissing } from '@/api/missing'
import type { ApiReply } from '@/api/records/reply'
import { accepted } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { useNewest } from './useNewest'

/**
 * Something that the service knows: undefined until it has told it. What it once told stays when it cannot be asked
 * again.
 *
 *     const { value: cards, failed, load } = useAnswer(api.getBankCards, (data) => listIn<BankCard>(data))
 */
export function useAnswer<T, Data = any>(
  ask: () => Promise<ApiReply<Data>>,
  read: (data: Data, before?: T) => T,
) {
  const value = shallowRef<T>()
  const loading = ref(false)
  /** The last time that it was asked. */
  const failed = ref(false)
  const missing = ref({ reason: '', isFinal: false })
  const newest = useNewest()

  async function load() {
    loading.value = true
    failed.value = false
    const reply = await newest(ask().catch((failure) => failure as ApiReply))
    if (reply === undefined) return
    loading.value = false
    failed.value = !accepted(reply)
    missing.value = failed.value ? whyMissing(reply) : { reason: '', isFinal: false }
    if (!failed.value) value.value = read(reply.data, value.value)
  }

  /** What another reply has told. One that is still on its way knows nothing of it. */
  function take(told: T) {
    void newest(Promise.resolve())
    loading.value = failed.value = false
    value.value = told
  }

  /** What it has told may no longer hold, and nobody knows what does. */
  const forget = () => void (value.value = undefined)

  // What failed because the login had ended is asked for by the page that lies beneath the login.
  onAppEvent('loginSuccess', () => void (failed.value && load()))

  return { value, loading, failed, missing, load, take, forget }
}
