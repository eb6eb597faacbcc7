import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { isNotRefused, outcomeOf } from '@/api/outcomes'
import type { MemoryMoment } from '@/api/records/chat'
import { isSuccess, replyData, isSameId, recordOrEmpty } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import type { Session } from '../session/useSession'
import { memoryLabel } from './memory-label'

/**
 * The memory that the chat is about: an adventure, a post or a story of the character. The user selects it under
 * 选择时刻.
 */
export function useMemorySelection({ chatSession, characterId, memorySnapshot }: Session) {
  const isPanelOpen = ref(false)
  /**
   * The adventure, post or story that the user has just selected as the subject of the chat. Empty once the service
   * has replied.
   */
  const nextMemory = shallowRef<MemoryMoment>()
  const notice = ref('')
  const { start: hideNoticeLater } = useTimeoutFn(() => (notice.value = ''), 2500, { immediate: false })

  const currentType = computed(() => chatSession.value.moment_type || 'none')
  const isCurrent = (entry: MemoryMoment) =>
    entry.type === currentType.value &&
    (entry.type === 'none' || isSameId(entry.id, chatSession.value.moment_id))

  /**
   * True if it is unknown whether the service has saved the user's last selection. A tap on the selected memory (an
   * adventure, post or story to talk about) then saves the selection again, instead of only closing the panel.
   */
  let isCurrentUncertain = false

  /**
   * Asks the service which memory is selected. Resolves with true if it is `entry`, or with undefined if the request
   * fails.
   */
  async function checkSwitched(entry: MemoryMoment) {
    const query = { character_id: characterId.value, source: 'start', source_id: 0 }
    const reply = await outcomeOf(api.getOrCreateChatSession(query))
    const { session: storedSession, snapshot: storedSnapshot } = replyData(reply)
    isCurrentUncertain = !isSuccess(reply) || !storedSession
    if (isCurrentUncertain) return undefined
    const { moment_type, moment_id } = recordOrEmpty(storedSession)
    chatSession.value = { ...chatSession.value, moment_type, moment_id }
    memorySnapshot.value = recordOrEmpty(storedSnapshot)
    return isCurrent(entry)
  }

  async function switchMemoryMoment(entry: MemoryMoment) {
    if (nextMemory.value) return
    if (isCurrent(entry) && !isCurrentUncertain) return void (isPanelOpen.value = false)
    nextMemory.value = entry
    const request = { session_id: chatSession.value.id, moment_type: entry.type, moment_id: entry.id }
    const reply = await reportOutcome(api.switchChatMoment(request), {
      refusalText: '切换失败，请重试',
      noReplyText: '切换失败，请重试',
      isAccepted: isNotRefused,
      checkDone: () => checkSwitched(entry),
      showMessage: showAlert,
    })
    nextMemory.value = undefined
    if (!reply) return
    isCurrentUncertain = false
    const data = replyData(reply)
    const { type: moment_type, id: moment_id, title: moment_title } = entry
    chatSession.value = { ...chatSession.value, moment_type, moment_id, ...recordOrEmpty(data.session) }
    memorySnapshot.value = { moment_title, ...recordOrEmpty(data.snapshot) }
    isPanelOpen.value = false
    notice.value = `已切换至：${entry.title}`
    hideNoticeLater()
  }

  return {
    isPanelOpen,
    nextMemory,
    notice,
    label: computed(() => memoryLabel(chatSession.value, memorySnapshot.value)),
    hasMemory: computed(() => currentType.value !== 'none'),
    isCurrent,
    switchMemoryMoment,
  }
}
