import { ref, watch, type Ref } from 'vue'
import { useWorld } from '../world'

/**
 * The form of a sheet about rules. Unsaved texts are kept in the plan, so that they survive a tap outside the sheet
 * and a restart of the app. The close button discards them.
 */
export function useRuleDraft<T>(subject: () => string, stored: () => T) {
  const { plan } = useWorld()
  const isOpen = ref(false)
  const draft = ref(stored()) as Ref<T>

  function openDraft() {
    draft.value = (plan.typedRules[subject()] as T | undefined) ?? stored()
    isOpen.value = true
  }

  const deleteDraft = () => void delete plan.typedRules[subject()]
  watch(
    draft,
    (typed) => {
      if (JSON.stringify(typed) === JSON.stringify(stored())) deleteDraft()
      else plan.typedRules[subject()] = typed
    },
    { deep: true },
  )

  function close(by: 'button' | 'outside') {
    if (by === 'button') deleteDraft()
    isOpen.value = false
  }

  return { isOpen, draft, openDraft, close }
}
