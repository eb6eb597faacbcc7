import { ref } from 'vue'
import { api } from '@/api'
import { accepted, replyText } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { useWorkspace } from '../workspace'

export function useRenaming() {
  const { novelId, novel } = useWorkspace()
  const renaming = ref(false)

  async function renameNovel(text: string) {
    const title = text.trim()
    if (!title) return showToast('请输入小说名称')
    showLoading('保存中...')
    const reply = await api.updateNovel({ id: novelId, title }).catch(() => null)
    hideLoading()
    if (!accepted(reply)) return showToast(replyText(reply, '修改失败'))
    novel.value!.title = title
    renaming.value = false
    showToast({ title: '修改成功', icon: 'success' })
  }

  return { renaming, renameNovel }
}
