import { shallowRef, watch, type Ref } from 'vue'
import type { PendingCreation } from '@/composables/send-once'
import { useFormDraft } from '@/composables/useFormDraft'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import type { ChapterFields, ChapterForm } from './useChapterForm'

interface Kept extends Partial<ChapterFields> {
  /** They were sent as a new chapter, and nobody has said what came of it. */
  unanswered?: PendingCreation
}

/** What stays on the device of a chapter's form: its fields, and a wish that no text was written from yet. */
export function useDraft(
  id: string,
  { changes, isNews: isDifferent, put }: ChapterForm,
  prompt: Ref<string>,
) {
  /** It goes with the fields: another chapter may have the same title. */
  const unanswered = shallowRef<PendingCreation | null>(null)
  const fields = useFormDraft<Kept>('chapter_form', id, {
    unsavedChanges: () => changes() && { ...changes(), unanswered: unanswered.value ?? undefined },
    isDifferent,
    restore({ unanswered: former, ...typed }) {
      put(typed)
      unanswered.value = former ?? null
    },
  })
  // At once: the phone may close the app while the chapter is on its way.
  watch(unanswered, () => fields.store(), { flush: 'sync' })
  const wish = useUnsavedBackup<string>('chapter_prompt', id, () => prompt.value || null)

  function offer() {
    prompt.value = wish.read() ?? ''
    wish.start()
    return fields.offerRestore()
  }

  function drop() {
    fields.discard()
    wish.stop()
  }

  return { unanswered, offer, drop }
}

export type ChapterDraft = ReturnType<typeof useDraft>
