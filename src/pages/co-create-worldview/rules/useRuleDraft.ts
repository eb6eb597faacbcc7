import { ref, watch, type Ref } from 'vue'
import { useWorldWizard } from '../world'

/**
 * The form of a sheet in which the user describes a rule of the world, such as a special power. Unsaved texts are
 * kept on the device, so that they survive a tap outside the sheet and a restart of the app. The close button
 * discards them.
 */
export function useRuleDraft<T>(draftKey: () => string, storedValue: () => T) {
  const { plan } = useWorldWizard()
  const isOpen = ref(false)
  const draft = ref(storedValue()) as Ref<T>

  function openDraft() {
    draft.value = (plan.typedRules[draftKey()] as T | undefined) ?? storedValue()
    isOpen.value = true
  }

  const deleteDraft = () => void delete plan.typedRules[draftKey()]
  watch(
    draft,
    (typed) => {
      if (JSON.stringify(typed) === JSON.stringify(storedValue())) deleteDraft()
      else plan.typedRules[draftKey()] = typed
    },
    { deep: true },
  )

  function close(by: 'button' | 'outside') {
    if (by === 'button') deleteDraft()
    isOpen.value = false
  }

  return { isOpen, draft, openDraft, close }
}
