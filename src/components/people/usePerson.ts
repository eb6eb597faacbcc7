import { reactive, ref } from 'vue'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { PublicProfile } from '@/api/records/person'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, nonEmptyRecord } from '@/api/replies'
import { onAppEvent } from '@/platform/events'

export type PersonState = ReturnType<typeof usePerson>

/**
 * Loads the user or creator whose home page is open. If the page was opened without an id, nothing is loaded and
 * `noIdText` is shown.
 */
export function usePerson(
  id: number,
  load: (id: number) => Promise<ApiReply<PublicProfile>>,
  noIdText: string,
) {
  const person = ref<PublicProfile | null>(null)
  const loading = ref(false)
  const failure = ref({ reason: noIdText, isFinal: true })

  /** Resolves with true if the profile was loaded. */
  async function reload() {
    loading.value = true
    const outcome = await outcomeOf(load(id))
    loading.value = false
    const profile = isSuccess(outcome) && nonEmptyRecord(outcome.data)
    if (profile) person.value = profile
    else failure.value = describeLoadFailure(outcome)
    return Boolean(profile)
  }
  if (id > 0) void reload()
  // The profile also says whether the signed-in user follows this person, so it is loaded again after a login.
  onAppEvent('loginSuccess', () => {
    if (id > 0) void reload()
  })

  const mergeProfile = (changes: Partial<PublicProfile>) => (person.value = { ...person.value, ...changes })

  return reactive({ id, person, loading, failure, reload, mergeProfile })
}
