import { reactive, ref } from 'vue'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { Person } from '@/api/records/person'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, nonEmptyRecord } from '@/api/replies'
import { onAppEvent } from '@/platform/events'

export type Visit = ReturnType<typeof usePerson>

/** The person whose page is open; without an id there is nobody to ask for. */
export function usePerson(id: number, load: (id: number) => Promise<ApiReply<Person>>, whenMissing: string) {
  const person = ref<Person | null>(null)
  const loading = ref(false)
  const missing = ref({ reason: whenMissing, isFinal: true })

  /** Whether the service has told who it is. */
  async function reload() {
    loading.value = true
    const outcome = await outcomeOf(load(id))
    loading.value = false
    const found = isSuccess(outcome) && nonEmptyRecord(outcome.data)
    if (found) person.value = found
    else missing.value = describeLoadFailure(outcome)
    return Boolean(found)
  }
  if (id > 0) void reload()
  // Whoever has logged in again may have followed them long ago.
  onAppEvent('loginSuccess', () => void (id > 0 && reload()))

  const change = (part: Partial<Person>) => (person.value = { ...person.value, ...part })

  return reactive({ id, person, loading, missing, reload, change })
}
