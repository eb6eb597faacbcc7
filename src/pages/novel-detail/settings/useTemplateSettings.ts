import { computed } from 'vue'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelAccess } from '../useNovel'

interface Settings {
  idea: string
  data: TemplateData
}

/** Edits the idea of the novel, and the values that its author has entered into the fields of a template. */
export function useTemplateSettings({ novel, saveNovelInfo, loadNovelDetail }: NovelAccess) {
  const templateData = computed(() => readTemplateData(novel.value?.template_data))
  const { isEditorOpen, saving, saveAndReport } = useEditing(loadNovelDetail)

  async function save(typed: Settings, getMergedForm: () => Settings) {
    if (!typed.idea) return void showPageAlert('创作思路不能为空')
    return saveAndReport(() =>
      saveNovelInfo(() => {
        const { idea, data: fields } = getMergedForm()
        // `templateData` is null if the stored values cannot be parsed. The form then has no fields for them. So send
        // only the idea, and leave the stored values as they are.
        return { idea, ...(templateData.value && { template_data: JSON.stringify(fields) }) }
      }),
    )
  }

  return { templateData, isEditorOpen, saving, save }
}
