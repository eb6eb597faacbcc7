import { ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showPageAlert } from './page-dialogs'

/** A sheet in which a part of the novel is edited: it closes once the service has taken the change. */
export function useEditing(reload: () => unknown) {
  const editing = ref(false)
  const saving = ref(false)

  async function send(call: () => Promise<ApiReply>) {
    if (saving.value) return
    saving.value = true
    try {
      const reply = await call()
      if (!accepted(reply)) return showPageAlert(replyText(reply, '保存失败'))
      editing.value = false
      void showPageAlert('保存成功')
      void reload()
    } catch {
      void showPageAlert('保存失败，请稍后重试')
    } finally {
      saving.value = false
    }
  }

  return { editing, saving, send }
}
