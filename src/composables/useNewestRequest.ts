import { onScopeDispose } from 'vue'

/**
 * Ignores the replies of outdated requests, for example when the user has changed a filter twice.
 *
 *     const ifNewest = useNewestRequest()
 *     const reply = await ifNewest(api.getWorks(filter))
 *
 * `reply` is undefined if a newer request was started meanwhile, or the component was unmounted.
 */
export function useNewestRequest() {
  let newestNumber = 0
  onScopeDispose(() => newestNumber++, true)

  return async function <T>(request: Promise<T>): Promise<T | undefined> {
    const requestNumber = ++newestNumber
    try {
      const reply = await request
      return requestNumber === newestNumber ? reply : undefined
    } catch (failure) {
      if (requestNumber === newestNumber) throw failure
      return undefined
    }
  }
}
