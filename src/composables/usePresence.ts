import { ref } from 'vue'
import type { StillWanted } from '@/api/quote'

/** Of a wizard that outlives its page: whether it is on the screen, and whether its author still wants it. */
export function usePresence() {
  const shown = ref(false)
  const isGivenUp = ref(false)
  let isPageOpen: StillWanted = () => false

  function open(isOpen: StillWanted) {
    isPageOpen = isOpen
    shown.value = true
  }
  const close = () => void (shown.value = false)
  function giveUp() {
    isGivenUp.value = true
    close()
  }

  const isHere = () => !isGivenUp.value && isPageOpen()
  const isWatching = () => isHere() && shown.value

  return { shown, isGivenUp, open, close, giveUp, isHere, isWatching }
}
