import { computed } from 'vue'
import { api } from '@/api'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelWorkspace } from '../useNovel'

/** The idea and the template that the novel was made with. */
export function useSettings({ novelId, novel, loadNovelDetail }: NovelWorkspace) {
  const data = computed(() => readTemplateData(novel.value?.template_data))
  const { editing, saving, send } = useEditing(loadNovelDetail)

  function save(idea: string, fields: TemplateData) {
    if (!idea) return showPageAlert('创作思路不能为空')
    const { title, outline } = novel.value!
    return send(() =>
      api.updateNovel({
        id: novelId.value,
        title,
        idea,
        outline: outline ?? '',
        // What could not be read is not written over.
        ...(data.value && { template_data: JSON.stringify(fields) }),
      }),
    )
  }

  return { data, editing, saving, save }
}
