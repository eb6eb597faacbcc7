import { computed } from 'vue'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelAccess } from '../useNovel'

interface Settings {
  idea: string
  data: TemplateData
}

/** Edits the idea and the template data from which the novel was created. */
export function useTemplateSettings({ novel, saveNovelInfo, loadNovelAndChapters }: NovelAccess) {
  const templateData = computed(() => readTemplateData(novel.value?.template_data))
  const { isEditorOpen, saving, saveAndReport } = useEditing(loadNovelAndChapters)

  async function save(typed: Settings, getMergedForm: () => Settings) {
    if (!typed.idea) return void showPageAlert('创作思路不能为空')
    return saveAndReport(() =>
      saveNovelInfo(() => {
        const { idea, data: fields } = getMergedForm()
        // If the stored template data cannot be parsed, the form does not contain it. Do not send the form's template
        // data then, because it would overwrite the stored data.
        return { idea, ...(templateData.value && { template_data: JSON.stringify(fields) }) }
      }),
    )
  }

  return { templateData, isEditorOpen, saving, save }
}
