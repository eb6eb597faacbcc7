import { ref } from 'vue'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { useWorkspace } from '../workspace'

export function useRenaming() {
  const { renameNovel: rename } = useWorkspace()
  const isNameDialogOpen = ref(false)

  async function renameNovel(text: string) {
    const title = text.trim()
    if (!title) return showToast('请输入小说名称')
    showLoading('保存中...')
    const noReplyText = '修改失败'
    const isRenamed = await reportOutcome(rename(title), {
      successText: '修改成功',
      refusalText: noReplyText,
      noReplyText,
    })
    hideLoading()
    return Boolean(isRenamed)
  }

  return { isNameDialogOpen, renameNovel }
}
