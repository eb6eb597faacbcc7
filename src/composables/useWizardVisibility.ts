import { ref } from 'vue'
import type { StillWanted } from '@/api/quote'

/**
 * The visibility of a wizard that is kept when its page closes, because a result that was paid for may still arrive.
 */
export function useWizardVisibility() {
  /** Whether the wizard is open. Stays true if the page is closed: `isVisible` also checks the page. */
  const shown = ref(false)
  const isGivenUp = ref(false)
  /** Whether the page that has most recently opened the wizard is still open. */
  let isPageMounted: StillWanted = () => false

  function open(isOpen: StillWanted) {
    isPageMounted = isOpen
    shown.value = true
  }
  const close = () => void (shown.value = false)
  function giveUp() {
    isGivenUp.value = true
    close()
  }

  const isPageOpen = () => !isGivenUp.value && isPageMounted()
  const isVisible = () => isPageOpen() && shown.value

  return { shown, isGivenUp, open, close, giveUp, isPageOpen, isVisible }
}
