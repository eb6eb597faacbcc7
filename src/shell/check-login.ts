import { promiseTimeout } from '@vueuse/core'
import { api } from '@/api'

const longestWait = 4000

/**
 * After a failed request that went past the service client: nothing tells a login that has ended from a lost connection
 * there. This call does, and opens the login page. False when the login has ended.
 */
export const checkLogin = (): Promise<boolean> =>
  Promise.race([
    api.getUserInfo().then(
      () => true,
      (failure) => failure?.response?.status !== 401,
    ),
    promiseTimeout(longestWait).then(() => true),
  ])
