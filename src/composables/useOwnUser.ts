import { ref } from 'vue'
import { api } from '@/api'
import type { User } from '@/api/records/user'
import { getStorage } from '@/platform/storage'
import { resolveCoverUrl } from '@/shell/asset-url'
import { readUser, updateUser, userIn } from '@/shell/session'
import { useNewest } from './useNewest'

/** The signed-in user: as last known at once, then as the service has it. */
export function useOwnUser() {
  const user = ref<User>(readUser() ?? {})
  const newest = useNewest()

  function take(part: Partial<User>) {
    const fields = part.avatar ? { ...part, avatar: resolveCoverUrl(part.avatar) } : part
    try {
      updateUser(fields)
      user.value = readUser() ?? {}
    } catch {
      // On a full device it is known as long as the page is open.
      user.value = { ...user.value, ...fields }
    }
  }

  /** Without an answer everything stays as it was. */
  async function refresh() {
    user.value = readUser() ?? {}
    const token = getStorage('token')
    const reply = await newest(api.getUserInfo()).catch(() => null)
    const told = userIn(reply)
    if (told && getStorage('token') === token) take(told)
  }

  /** What the service has accepted. A reply that was on its way knows nothing of it. */
  function change(part: Partial<User>) {
    void newest(Promise.resolve())
    take(part)
  }

  return { user, refresh, change }
}
