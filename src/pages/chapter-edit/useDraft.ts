import type { Ref } from 'vue'
import { useFormDraft } from '@/composables/useFormDraft'
import { useUnsaved } from '@/composables/useUnsaved'
import type { ChapterFields, ChapterForm } from './useChapterForm'

/** What stays on the device of a chapter's form: its fields, and a wish that no text was written from yet. */
export function useDraft(id: string, { changes, isNews, put }: ChapterForm, prompt: Ref<string>) {
  const fields = useFormDraft<Partial<ChapterFields>>('chapter_form', id, { changes, isNews, put })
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

  return { offer, drop }
}
