import { onScopeDispose } from 'vue'
import type { IsWanted } from '@/api/quote'

/**
 * Returns a function that tells whether the component still waits for a result: false once it is unmounted, and while
 * `isOpen` returns false.
 */
export function useStillWanted(isOpen: IsWanted = () => true): IsWanted {
  let isUnmounted = false
  onScopeDispose(() => (isUnmounted = true))
  return () => !isUnmounted && isOpen()
}
