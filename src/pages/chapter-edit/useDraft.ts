import type { Ref } from 'vue'
import { useUnsaved } from '@/composables/useUnsaved'
import { showConfirm } from '@/shell/dialogs'
import { isSameChapter, type ChapterFields, type ChapterForm } from './useChapterForm'

interface Draft {
  fields: ChapterFields | null
  prompt: string
}

/** Unsaved words stay on the device until they are saved or left behind knowingly. */
export function useDraft(id: string, { fields, isChanged, put }: ChapterForm, prompt: Ref<string>) {
  /** What was found and not taken back stays as well, until something new is written. */
  let found: ChapterFields | null = null
  const unsaved = useUnsaved<Draft>('chapter_form', id, () => {
    const kept = isChanged.value ? { ...fields } : found
    return kept || prompt.value ? { fields: kept, prompt: prompt.value } : null
  })

  /** Once the stored chapter is here. */
  async function offer() {
    const draft = unsaved.read()
    prompt.value = draft?.prompt ?? ''
    found = draft?.fields ?? null
    if (found && !isSameChapter(found, fields)) {
      const question = '有上次未保存的内容，是否恢复到编辑器？'
      if (await showConfirm(question, { confirmText: '恢复', closesBeside: false })) put(found)
    }
    unsaved.start()
  }

  return { offer, drop: () => unsaved.stop() }
}
