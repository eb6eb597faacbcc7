import { api } from '@/api'

/**
 * After a failed request that went past the service client: nothing tells a login that has ended from a lost connection
 * there. This call does, and opens the login page.
 */
export const checkLogin = () => void api.getUserInfo().catch(() => {})
