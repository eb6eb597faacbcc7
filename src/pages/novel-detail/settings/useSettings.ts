import { computed, ref } from 'vue'
import { api } from '@/api'
import { accepted, replyText } from '@/api/replies'
import { showPageAlert } from '../page-dialogs'
import type { NovelWorkspace } from '../useNovel'
import { readTemplateData, type TemplateData } from '@/components/creation/template-data'

/** The idea and the template that the novel was made with. */
export function useSettings({ novelId, novel, loadNovelDetail }: NovelWorkspace) {
  const data = computed(() => readTemplateData(novel.value?.template_data))
  const editing = ref(false)
  const saving = ref(false)

  async function save(idea: string, fields: TemplateData) {
    if (saving.value) return
    if (!idea) return showPageAlert('创作思路不能为空')
    saving.value = true
    const { title, outline } = novel.value!
    try {
      const reply = await api.updateNovel({
        id: novelId.value,
        title,
        idea,
        outline: outline ?? '',
        // What could not be read is not written over.
        ...(data.value && { template_data: JSON.stringify(fields) }),
      })
      if (!accepted(reply)) return showPageAlert(replyText(reply, '保存失败'))
      editing.value = false
      void showPageAlert('保存成功')
      void loadNovelDetail()
    } catch {
      void showPageAlert('保存失败，请稍后重试')
    } finally {
      saving.value = false
    }
  }

  return { data, editing, saving, save }
}
