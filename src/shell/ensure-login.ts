import { promiseTimeout } from '@vueuse/core'
import { api } from '@/api'

const maxWaitMs = 4000

/**
 * Checks whether the user is still signed in, and opens the login page if the login has expired. Returns false in
 * that case.
 *
 * Requests that are sent with `api` open the login page by themselves. Call this after any other request has failed,
 * because the user would only be told about a failure, not about the expired login.
 */
export const ensureLogin = (): Promise<boolean> =>
  Promise.race([
    api.getUserInfo().then(
      () => true,
      (failure) => failure?.response?.status !== 401,
    ),
    promiseTimeout(maxWaitMs).then(() => true),
  ])
