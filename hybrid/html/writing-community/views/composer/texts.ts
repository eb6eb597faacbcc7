import { computed, ref } from 'vue'
import { characterCount } from '../../shared/text-drafts'
import type { Draft } from './draft'
import { editorNote, type Mode, type TextField } from './modes'

/** What is wrong with the texts of a draft. That something is missing is said once its author wants to send it. */
export function useTexts({ words, photos }: Draft, { heading, body }: Mode) {
  const isChecked = ref(false)

  function textOf(
    read: () => string,
    field: TextField | undefined,
    label = field?.label,
    mayBeEmpty = () => false,
  ) {
    const count = computed(() => characterCount(read()))
    const error = computed(() => {
      if (!field) return ''
      if (count.value > field.limit) return `${label}最多 ${field.limit} 字`
      return isChecked.value && !count.value && !mayBeEmpty() ? `请填写${label}` : ''
    })
    return { count, error }
  }

  return {
    isChecked,
    heading: textOf(() => words.title, heading, '标题'),
    // Photos can be an answer, too.
    body: textOf(
      () => words.body,
      body,
      body.label,
      () => !heading && photos.value.length > 0,
    ),
    note: textOf(
      () => words.editor_note,
      editorNote,
      editorNote.label,
      () => true,
    ),
  }
}
