import { reactive, ref } from 'vue'
import type { Person } from '@/api/records/person'
import type { ApiReply } from '@/api/records/reply'
import { accepted } from '@/api/replies'

export type Visit = ReturnType<typeof usePerson>

/** The person whose page is open; without an id there is nobody to ask for. */
export function usePerson(id: number, load: (id: number) => Promise<ApiReply<Person>>, whenMissing: string) {
  const person = ref<Person | null>(null)
  const loading = ref(false)
  /** The service's word on why there is nobody to see; empty after a failure that a retry may mend. */
  const refusal = ref(id > 0 ? '' : whenMissing)

  async function reload() {
    loading.value = true
    const reply = await load(id).catch(() => null)
    loading.value = false
    if (accepted(reply) && reply?.data) person.value = reply.data
    else refusal.value = reply?.msg || ''
  }
  if (id > 0) void reload()

  const change = (part: Partial<Person>) => (person.value = { ...person.value, ...part })

  return reactive({ id, person, loading, refusal, reload, change })
}
