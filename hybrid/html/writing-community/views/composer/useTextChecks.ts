import { computed, ref } from 'vue'
import { characterCount } from '../../shared/text-drafts'
import type { Draft } from './draft'
import { noteSettings, type Mode, type FieldSettings } from './modes'

/**
 * Returns the length of each text of a draft, and an error message if the text is too long. Empty texts are reported
 * only after the first attempt to preview or send the draft.
 */
export function useTextChecks({ fields, photos }: Draft, { titleSettings, bodySettings }: Mode) {
  const reportsEmptyTexts = ref(false)

  function checkText(
    read: () => string,
    settings: FieldSettings | undefined,
    label = settings?.label,
    mayBeEmpty = () => false,
  ) {
    const count = computed(() => characterCount(read()))
    const error = computed(() => {
      if (!settings) return ''
      if (count.value > settings.limit) return `${label}最多 ${settings.limit} 字`
      return reportsEmptyTexts.value && !count.value && !mayBeEmpty() ? `请填写${label}` : ''
    })
    return { count, error }
  }

  return {
    reportsEmptyTexts,
    title: checkText(() => fields.title, titleSettings, '标题'),
    // An answer may consist of photos alone.
    body: checkText(
      () => fields.body,
      bodySettings,
      bodySettings.label,
      () => !titleSettings && photos.value.length > 0,
    ),
    note: checkText(
      () => fields.editor_note,
      noteSettings,
      noteSettings.label,
      () => true,
    ),
  }
}
