import { ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showPageAlert } from './page-dialogs'

/** A sheet in which a part of the novel is edited. */
export function useEditing(reload: () => unknown) {
  const editing = ref(false)
  const saving = ref(false)

  /** True once the service has taken the change. */
  async function send(call: () => Promise<ApiReply>): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    try {
      const reply = await call()
      const isTaken = accepted(reply)
      void showPageAlert(isTaken ? '保存成功' : replyText(reply, '保存失败'))
      if (isTaken) void reload()
      return isTaken
    } catch {
      void showPageAlert('保存失败，请稍后重试')
      return false
    } finally {
      saving.value = false
    }
  }

  return { editing, saving, send }
}
