import { computed } from 'vue'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelAccess } from '../useNovel'

interface Settings {
  idea: string
  data: TemplateData
}

/** The idea and the template that the novel was made with. */
export function useSettings({ novel, saveNovel, loadNovelDetail }: NovelAccess) {
  const data = computed(() => readTemplateData(novel.value?.template_data))
  const { editing, saving, send } = useEditing(loadNovelDetail)

  async function save(typed: Settings, latest: () => Settings) {
    if (!typed.idea) return void showPageAlert('创作思路不能为空')
    return send(() =>
      saveNovel(() => {
        const { idea, data: fields } = latest()
        // What could not be read is not written over.
        return { idea, ...(data.value && { template_data: JSON.stringify(fields) }) }
      }),
    )
  }

  return { data, editing, saving, save }
}
