import { promiseTimeout } from '@vueuse/core'
import { api } from '@/api'

const maxWaitMs = 4000

/**
 * Checks whether the user is still signed in, and opens the login page if the login has expired. Returns false in
 * that case.
 *
 * Use it after a failed request that was sent without `api`, where an expired login looks like a lost connection.
 */
export const checkLogin = (): Promise<boolean> =>
  Promise.race([
    api.getUserInfo().then(
      () => true,
      (failure) => failure?.response?.status !== 401,
    ),
    promiseTimeout(maxWaitMs).then(() => true),
  ])
