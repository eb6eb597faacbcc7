import { ref, watch, type Ref } from 'vue'
import { useWorld } from '../world'

/**
 * What is typed in a sheet of the rules. It stays with the plan until it is saved or given up: so it outlives a slip
 * beside the sheet, and the page.
 */
export function useRuleDraft<T>(subject: () => string, stored: () => T) {
  const { plan } = useWorld()
  const isOpen = ref(false)
  const draft = ref(stored()) as Ref<T>

  function openDraft() {
    draft.value = (plan.typedRules[subject()] as T | undefined) ?? stored()
    isOpen.value = true
  }

  const forget = () => void delete plan.typedRules[subject()]
  watch(
    draft,
    (typed) => {
      if (JSON.stringify(typed) === JSON.stringify(stored())) forget()
      else plan.typedRules[subject()] = typed
    },
    { deep: true },
  )

  function close(by: 'button' | 'outside') {
    if (by === 'button') forget()
    isOpen.value = false
  }

  return { isOpen, draft, openDraft, close }
}
