import { numberOrZero } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { getStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

/**
 * Returns the id of the signed-in user, or 0 if it is unknown. If the stored user has no id, the login token may
 * contain it.
 */
export const currentUserId = () => idIn(readUser()) || idIn(claimsOf(getStorage('token')))

const idIn = (record: any) => numberOrZero(record?.id || record?.user_id || record?.sub)

function claimsOf(token: unknown) {
  try {
    return parseJson(atob(String(token).split('.')[1]))
  } catch {
    return null
  }
}
