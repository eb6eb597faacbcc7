import { computed, ref, watch, type Ref } from 'vue'
import { confirmGiveUp } from '@/components/creation/leave-wizard'
import { useWorldWizard } from '../world'

/**
 * The form of a sheet in which the user describes a rule of the world, such as a special power. Unsaved texts are
 * kept on the device, so that they survive the closing of the sheet and a restart of the app. Before the next step of
 * the wizard, the user is reminded to save them.
 */
export function useRuleDraft<T>(draftKey: () => string, storedValue: () => T, isSaved: () => boolean) {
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

  /** Closes the sheet and deletes the draft, for example because it was saved. */
  function closeAndDiscard() {
    deleteDraft()
    isOpen.value = false
  }

  const unsavedDraft = computed(() => plan.typedRules[draftKey()])
  /**
   * The draft is kept, with one exception: if the user has saved the rule before, the close button discards later
   * changes, if the user agrees. There is no other way to get the saved texts back.
   */
  async function close(by: 'button' | 'outside') {
    if (by === 'outside' || !isSaved()) isOpen.value = false
    else if (await confirmGiveUp(unsavedDraft)) closeAndDiscard()
  }

  return { isOpen, draft, openDraft, close, closeAndDiscard }
}
