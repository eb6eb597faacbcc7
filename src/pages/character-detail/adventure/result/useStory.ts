import { ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { GuguStory } from '@/api/records/gugu'
import type { ApiReply } from '@/api/records/reply'
import { replyData, recordOrEmpty } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showGlobalToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import type { Adventure } from '../useAdventure'
import { useTyped } from './useTyped'

function storyIn(reply: ApiReply): GuguStory {
  const payload = replyData(reply)
  const story = recordOrEmpty(payload.story ?? payload)
  return {
    ...story,
    is_moment_event: payload.is_moment_event ?? story.is_moment_event,
    moment_published: payload.moment_published ?? story.moment_published,
  }
}

/** What has happened on an adventure, and whether it becomes a moment. */
export function useStory(adventure: Adventure) {
  const { task_id, log_id, isMute } = adventure.result!
  const asked = { task_id, log_id }
  const story = ref<GuguStory>()
  const { type, ...hand } = useTyped()
  const isWanted = useStillWanted()

  const ask = async () => {
    const reply = await api.getGuguPlayStory(asked)
    if (!hasRequestedData(reply)) throw reply
    return storyIn(reply)
  }

  async function read() {
    const found = await ask().catch(() => undefined)
    if (!isWanted()) return
    story.value = found ?? { moment_published: 1 }
    const without = found && isMute ? '本次奇遇已生成完成。' : ''
    type(found ? found.story_content || without : '小剧场加载失败，请重试。')
    if (found) api.viewGuguPlayStory(asked).catch(() => {})
  }
  void read()

  const logId = () => story.value?.log_id || log_id
  const publishing = ref(false)
  /** Resolves with whether there is a new moment. */
  async function publish() {
    if (publishing.value) return false
    publishing.value = true
    const reply = await reportOutcome(api.publishMomentFromPlay({ log_id: logId() }), {
      refusalText: '发布失败',
      noReplyText: '发布失败，请重试',
      checkDone: () =>
        ask().then(
          ({ moment_published }) => Number(moment_published) === 1,
          () => undefined,
        ),
      showMessage: showGlobalToast,
    })
    publishing.value = false
    if (!reply) return false
    story.value!.moment_published = 1
    showGlobalToast('已发布到动态说说')
    return true
  }
  const decline = () => void (story.value!.moment_published = 2)

  return { story, ...hand, logId, publishing, publish, decline }
}
