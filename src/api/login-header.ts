import { getStorage } from '@/platform/storage'

/**
 * The login, for requests that are not sent by `serviceClient`, such as streams and uploads. The header is empty if
 * no user is signed in.
 */
export function loginHeader(): { Authorization: string } {
  const token = getStorage<string>('token')
  return { Authorization: token && `Bearer ${token}` }
}
