import { onScopeDispose } from 'vue'

/**
 * Of several requests for the same thing only the newest counts. One that was overtaken, or that outlived its
 * component, resolves with undefined, whatever came of it.
 */
export function useNewest() {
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
