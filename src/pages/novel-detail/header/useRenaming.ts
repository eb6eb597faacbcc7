import { ref } from 'vue'
import { accepted, replyText } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { useWorkspace } from '../workspace'

export function useRenaming() {
  const { renameNovel: rename } = useWorkspace()
  const renaming = ref(false)

  async function renameNovel(text: string) {
    const title = text.trim()
    if (!title) return showToast('请输入小说名称')
    showLoading('保存中...')
    const reply = await rename(title).catch(() => null)
    hideLoading()
    if (!accepted(reply)) return showToast(replyText(reply, '修改失败'))
    showToast({ title: '修改成功', icon: 'success' })
    return true
  }

  return { renaming, renameNovel }
}
