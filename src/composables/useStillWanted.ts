import { onScopeDispose } from 'vue'
import type { StillWanted } from '@/api/quote'

/** For everything a component waits for: false once it is gone, or while `isOpen` says that it was closed. */
export function useStillWanted(isOpen: StillWanted = () => true): StillWanted {
  let isGone = false
  onScopeDispose(() => (isGone = true))
  return () => !isGone && isOpen()
}
