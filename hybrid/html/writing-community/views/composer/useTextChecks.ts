import { computed, ref } from 'vue'
import { characterCount } from '../../shared/text-drafts'
import type { Draft } from './draft'
import { editorNote, type Mode, type TextField } from './modes'

/**
 * Counts the characters of a draft's texts and checks their length. Empty texts are reported only after the first
 * attempt to send the draft.
 */
export function useTextChecks({ fields, photos }: Draft, { heading, body }: Mode) {
  const reportsEmptyTexts = ref(false)

  function checkText(
    read: () => string,
    field: TextField | undefined,
    label = field?.label,
    mayBeEmpty = () => false,
  ) {
    const count = computed(() => characterCount(read()))
    const error = computed(() => {
      if (!field) return ''
      if (count.value > field.limit) return `${label}最多 ${field.limit} 字`
      return reportsEmptyTexts.value && !count.value && !mayBeEmpty() ? `请填写${label}` : ''
    })
    return { count, error }
  }

  return {
    reportsEmptyTexts,
    heading: checkText(() => fields.title, heading, '标题'),
    // An answer may consist of photos alone.
    body: checkText(
      () => fields.body,
      body,
      body.label,
      () => !heading && photos.value.length > 0,
    ),
    note: checkText(
      () => fields.editor_note,
      editorNote,
      editorNote.label,
      () => true,
    ),
  }
}
