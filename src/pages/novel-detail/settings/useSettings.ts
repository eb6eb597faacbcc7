import { computed } from 'vue'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelAccess } from '../useNovel'

/** The idea and the template that the novel was made with. */
export function useSettings({ novel, saveNovel, loadNovelDetail, catchUp }: NovelAccess) {
  const data = computed(() => readTemplateData(novel.value?.template_data))
  const { editing, saving, send } = useEditing(loadNovelDetail)

  async function save({ idea, data: fields }: { idea: string; data: TemplateData }) {
    if (!idea) return void showPageAlert('创作思路不能为空')
    // What could not be read is not written over.
    return send(async () => {
      await catchUp()
      return saveNovel({ idea, ...(data.value && { template_data: JSON.stringify(fields) }) })
    })
  }

  return { data, editing, saving, save }
}
