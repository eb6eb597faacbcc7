import { onScopeDispose } from 'vue'
import type { StillWanted } from '@/api/quote'

/**
 * Returns a function that tells whether the component still waits for a result: false once it is unmounted, and while
 * `isOpen` returns false.
 */
export function useStillWanted(isOpen: StillWanted = () => true): StillWanted {
  let isUnmounted = false
  onScopeDispose(() => (isUnmounted = true))
  return () => !isUnmounted && isOpen()
}
