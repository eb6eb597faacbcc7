import { shallowRef, watch, type Ref } from 'vue'
import type { Unanswered } from '@/composables/send-once'
import { useFormDraft } from '@/composables/useFormDraft'
import { useUnsaved } from '@/composables/useUnsaved'
import type { ChapterFields, ChapterForm } from './useChapterForm'

interface Kept extends Partial<ChapterFields> {
  /** They were sent as a new chapter, and nobody has said what came of it. */
  unanswered?: Unanswered
}

/** What stays on the device of a chapter's form: its fields, and a wish that no text was written from yet. */
export function useDraft(id: string, { changes, isNews, put }: ChapterForm, prompt: Ref<string>) {
  /** It goes with the fields: another chapter may have the same title. */
  const unanswered = shallowRef<Unanswered | null>(null)
  const fields = useFormDraft<Kept>('chapter_form', id, {
    changes: () => changes() && { ...changes(), unanswered: unanswered.value ?? undefined },
    isNews,
    put({ unanswered: former, ...typed }) {
      put(typed)
      unanswered.value = former ?? null
    },
  })
  // At once: the phone may close the app while the chapter is on its way.
  watch(unanswered, () => fields.keep(), { flush: 'sync' })
  const wish = useUnsaved<string>('chapter_prompt', id, () => prompt.value || null)

  function offer() {
    prompt.value = wish.read() ?? ''
    wish.start()
    return fields.offer()
  }

  function drop() {
    fields.drop()
    wish.stop()
  }

  return { unanswered, offer, drop }
}

export type ChapterDraft = ReturnType<typeof useDraft>
