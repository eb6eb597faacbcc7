import { ref } from 'vue'
import { api } from '@/api'
import { acceptedByCode, recordIn } from '@/api/replies'
import type { ApiReply } from '@/api/records/reply'
import { showAlert } from '@/shell/dialogs'
import type { StoryDrawer } from '../drawer'
import { reasonIn } from '../request'

const tooOften = 429

/** What the service has against a title; empty when a story may have it. */
function objectionIn(reply: ApiReply) {
  if (Number(reply?.code) === tooOften) return reply.msg || '操作太频繁，请稍后再试'
  if (!acceptedByCode(reply)) return reasonIn(reply, '检测失败', '网络错误，请稍后重试')
  const { compliant, reason } = recordIn(reply.data ?? reply)
  return compliant ? '' : `标题或笔名不合规：${reason || '请修改后重试'}`
}

export function useTitleCheck(drawer: StoryDrawer) {
  const checking = ref(false)

  /** Tells what stands against the title; true when nothing does. */
  async function checkStoryTitle() {
    if (checking.value) return false
    const { isOpen, worldId, plan } = drawer
    checking.value = true
    const title = plan.form.title.trim()
    const reply = await api.checkTitlePen({ title, worldview_id: worldId }).catch((failure) => failure)
    checking.value = false
    if (!isOpen()) return false
    const objection = objectionIn(reply)
    if (objection) void showAlert(objection)
    return !objection
  }

  return { checking, checkStoryTitle }
}
