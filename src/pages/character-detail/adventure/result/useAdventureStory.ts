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
import { useTypingEffect } from './useTypingEffect'

function readStory(reply: ApiReply): GuguStory {
  const payload = replyData(reply)
  const story = recordOrEmpty(payload.story ?? payload)
  return {
    ...story,
    is_moment_event: payload.is_moment_event ?? story.is_moment_event,
    moment_published: payload.moment_published ?? story.moment_published,
  }
}

/**
 * Loads the story of an adventure and shows it letter by letter. The user can publish it as a post of the character
 * (动态说说).
 */
export function useAdventureStory(adventure: Adventure) {
  const { task_id, log_id, hasNoStory } = adventure.result!
  const query = { task_id, log_id }
  const story = ref<GuguStory>()
  const { startTyping, ...typingState } = useTypingEffect()
  const isWanted = useStillWanted()

  const loadStory = async () => {
    const reply = await api.getGuguPlayStory(query)
    if (!hasRequestedData(reply)) throw reply
    return readStory(reply)
  }

  async function showStory() {
    const loadedStory = await loadStory().catch(() => undefined)
    if (!isWanted()) return
    story.value = loadedStory ?? { moment_published: 1 }
    const textWithoutStory = loadedStory && hasNoStory ? '本次奇遇已生成完成。' : ''
    startTyping(loadedStory ? loadedStory.story_content || textWithoutStory : '小剧场加载失败，请重试。')
    if (loadedStory) api.viewGuguPlayStory(query).catch(() => {})
  }
  void showStory()

  const logId = () => story.value?.log_id || log_id
  const publishing = ref(false)
  /** Publishes the story as a post of the character. Resolves with true if that was successful. */
  async function publish() {
    if (publishing.value) return false
    publishing.value = true
    const reply = await reportOutcome(api.publishMomentFromPlay({ log_id: logId() }), {
      refusalText: '发布失败',
      noReplyText: '发布失败，请重试',
      checkDone: () =>
        loadStory().then(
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
  const skipPost = () => void (story.value!.moment_published = 2)

  return { story, ...typingState, logId, publishing, publish, skipPost }
}
