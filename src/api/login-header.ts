import { getStorage } from '@/platform/storage'

/** For what goes to the service past its client: streams, uploads, downloads. Empty when nobody is signed in. */
export function loginHeader(): { Authorization: string } {
  const token = getStorage<string>('token')
  return { Authorization: token && `Bearer ${token}` }
}
