import { shallowRef, watch, type Ref } from 'vue'
import type { PendingCreation } from '@/composables/send-once'
import { useFormDraft } from '@/composables/useFormDraft'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import type { ChapterFields, ChapterForm } from './useChapterForm'

interface StoredForm extends Partial<ChapterFields> {
  /** The request that creates the chapter. Stored from the moment it is sent until its result is known. */
  unanswered?: PendingCreation
}

/**
 * Stores the unsaved fields of the chapter form on the device. Also stores the user's prompt for AI, until a text was
 * generated from it.
 */
export function useDraft(
  id: string,
  { getUnsavedFields, differsFromForm, setFields }: ChapterForm,
  prompt: Ref<string>,
) {
  /**
   * The request that creates the chapter, while its result is unknown. If the user saves again with the same title,
   * this counts as a retry, so that the chapter is not created twice.
   *
   * If the user declines to restore the unsaved form, this request is not restored either: the user may want another
   * chapter with the same title.
   */
  const pendingCreation = shallowRef<PendingCreation | null>(null)
  const formDraft = useFormDraft<StoredForm>('chapter_form', id, {
    unsavedChanges: () =>
      getUnsavedFields() && { ...getUnsavedFields(), unanswered: pendingCreation.value ?? undefined },
    isDifferent: differsFromForm,
    restore({ unanswered: restoredCreation, ...typed }) {
      setFields(typed)
      pendingCreation.value = restoredCreation ?? null
    },
  })
  // The phone may close the app before the service has replied. So the request that creates the chapter is stored on
  // the device without delay.
  watch(pendingCreation, () => formDraft.store(), { flush: 'sync' })
  const promptBackup = useUnsavedBackup<string>('chapter_prompt', id, () => prompt.value || null)

  function offerRestore() {
    prompt.value = promptBackup.read() ?? ''
    promptBackup.start()
    return formDraft.offerRestore()
  }

  function discard() {
    formDraft.discard()
    promptBackup.discard()
  }

  return { pendingCreation, offerRestore, discard }
}

export type ChapterDraft = ReturnType<typeof useDraft>
