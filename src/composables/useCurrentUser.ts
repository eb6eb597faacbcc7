import { ref } from 'vue'
import { api } from '@/api'
import type { User } from '@/api/records/user'
import { getStorage } from '@/platform/storage'
import { servicePictureUrl } from '@/shell/asset-url'
import { readUser, updateStoredUser, userIn } from '@/shell/session'
import { useNewestRequest } from './useNewestRequest'

/** The signed-in user. `user` is read from the device first; `refreshUser` loads it from the service. */
export function useCurrentUser() {
  const user = ref<User>(readUser() ?? {})
  const ifNewest = useNewestRequest()

  function store(changes: Partial<User>) {
    const fields = changes.avatar ? { ...changes, avatar: servicePictureUrl(changes.avatar) } : changes
    try {
      updateStoredUser(fields)
      user.value = readUser() ?? {}
    } catch {
      // If the device is full, the changes are kept until the page closes.
      user.value = { ...user.value, ...fields }
    }
  }

  async function refreshUser() {
    user.value = readUser() ?? {}
    const token = getStorage('token')
    const reply = await ifNewest(api.getUserInfo()).catch(() => null)
    const loaded = userIn(reply)
    if (loaded && getStorage('token') === token) store(loaded)
  }

  /** Call this with changes that the service has saved. A running `refreshUser` is ignored, since its reply may be older. */
  function applySavedChanges(changes: Partial<User>) {
    void ifNewest(Promise.resolve())
    store(changes)
  }

  return { user, refreshUser, applySavedChanges }
}
