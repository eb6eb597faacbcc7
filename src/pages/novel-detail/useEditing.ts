import { ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showPageAlert } from './page-dialogs'

/** A sheet in which a part of the novel is edited. */
export function useEditing(reload: () => unknown) {
  const editing = ref(false)
  const saving = ref(false)

  /** True once the service has taken the change. */
  async function send(call: () => Promise<ApiReply | null>): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    const reply = await call().catch(() => null)
    saving.value = false
    const isTaken = accepted(reply)
    void showPageAlert(isTaken ? '保存成功' : replyText(reply, reply ? '保存失败' : '保存失败，请稍后重试'))
    // Without an answer nobody knows what is stored.
    if (isTaken || !reply) void reload()
    return isTaken
  }

  return { editing, saving, send }
}
