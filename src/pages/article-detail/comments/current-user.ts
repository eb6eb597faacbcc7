import { numberOrZero } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { getStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

/** The id of whoever is signed in; 0 when nobody knows. Where the record is missing, the login itself may name it. */
export const currentUserId = () => idIn(readUser()) || idIn(claimsOf(getStorage('token')))

const idIn = (record: any) => numberOrZero(record?.id || record?.user_id || record?.sub)

function claimsOf(token: unknown) {
  try {
    return parseJson(atob(String(token).split('.')[1]))
  } catch {
    return null
  }
}
