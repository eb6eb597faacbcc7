import { ref } from 'vue'
import type { IsWanted } from '@/api/quote'

/**
 * Tells whether a wizard is visible. The wizard itself is kept after its page was closed, because a result that was
 * paid for may still arrive.
 */
export function useWizardVisibility() {
  /**
   * Whether the user has opened the wizard and not closed it. Closing the page does not change this value: use
   * `isVisible` to check the page as well.
   */
  const isOpened = ref(false)
  const isGivenUp = ref(false)
  /** Whether the page that has most recently opened the wizard is still open. */
  let isPageMounted: IsWanted = () => false

  function open(isMounted: IsWanted) {
    isPageMounted = isMounted
    isOpened.value = true
  }
  const close = () => void (isOpened.value = false)
  function giveUp() {
    isGivenUp.value = true
    close()
  }

  const isStillWanted = () => !isGivenUp.value && isPageMounted()
  const isVisible = () => isStillWanted() && isOpened.value

  return { isOpened, isGivenUp, open, close, giveUp, isStillWanted, isVisible }
}
