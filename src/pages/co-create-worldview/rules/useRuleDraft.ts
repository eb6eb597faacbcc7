import { ref, type Ref } from 'vue'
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
    plan.typedRules[subject()] ??= stored()
    draft.value = plan.typedRules[subject()] as T
    isOpen.value = true
  }

  function close(by: 'mark' | 'slip') {
    const isTyped = JSON.stringify(draft.value) !== JSON.stringify(stored())
    if (by === 'mark' || !isTyped) delete plan.typedRules[subject()]
    isOpen.value = false
  }

  return { isOpen, draft, openDraft, close }
}
