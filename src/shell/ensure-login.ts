import { promiseTimeout } from '@vueuse/core'
import { api } from '@/api'

const maxWaitMs = 4000

/**
 * Checks whether the user is still signed in. If the login has expired, opens the login page and returns false.
 *
 * Call this after a request has failed that was not sent with `api`. Otherwise the user would not learn that the
 * login has expired. Requests sent with `api` open the login page by themselves.
 */
export const ensureLogin = (): Promise<boolean> =>
  Promise.race([
    api.getUserInfo().then(
      () => true,
      (failure) => failure?.response?.status !== 401,
    ),
    promiseTimeout(maxWaitMs).then(() => true),
  ])
