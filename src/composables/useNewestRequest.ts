import { onScopeDispose } from 'vue'

/**
 * Ignores the replies of outdated requests, for example when the user has changed a filter twice.
 *
 *     const newest = useNewestRequest()
 *     const reply = await newest(api.getWorks(filter))
 *
 * `reply` is undefined if a newer request was started meanwhile, or the component was unmounted.
 */
export function useNewestRequest() {
  let newest = 0
  onScopeDispose(() => newest++, true)

  return async function <T>(request: Promise<T>): Promise<T | undefined> {
    const own = ++newest
    try {
      const reply = await request
      return own === newest ? reply : undefined
    } catch (failure) {
      if (own === newest) throw failure
      return undefined
    }
  }
}
