import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { hasAgreed, outcomeOf } from '@/api/answers'
import type { MemoryMoment } from '@/api/records/chat'
import { accepted, dataOf, isSameId, recordIn } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { tellOutcome } from '@/shell/tell-outcome'
import type { Session } from '../session/useSession'
import { memoryLabel } from './memory-label'

/** The memory from which the character speaks. */
export function useMemory({ session, characterId, snapshot }: Session) {
  const isOpen = ref(false)
  /** The one that is being taken up. */
  const next = shallowRef<MemoryMoment>()
  const notice = ref('')
  const { start: hideLater } = useTimeoutFn(() => (notice.value = ''), 2500, { immediate: false })

  const type = computed(() => session.value.moment_type || 'none')
  const isCurrent = (entry: MemoryMoment) =>
    entry.type === type.value && (entry.type === 'none' || isSameId(entry.id, session.value.moment_id))

  /** A change may have been made or not: what looks current can be chosen again. */
  let isUnsure = false

  /** Whether the service has it so. Undefined while it does not say. */
  async function isTakenUp(entry: MemoryMoment) {
    const chat = { character_id: characterId.value, source: 'start', source_id: 0 }
    const reply = await outcomeOf(api.getOrCreateChatSession(chat))
    const { session: found, snapshot: taken } = dataOf(reply)
    isUnsure = !accepted(reply) || !found
    if (isUnsure) return undefined
    const { moment_type, moment_id } = recordIn(found)
    session.value = { ...session.value, moment_type, moment_id }
    snapshot.value = recordIn(taken)
    return isCurrent(entry)
  }

  async function switchMemoryMoment(entry: MemoryMoment) {
    if (next.value) return
    if (isCurrent(entry) && !isUnsure) return void (isOpen.value = false)
    next.value = entry
    const request = { session_id: session.value.id, moment_type: entry.type, moment_id: entry.id }
    const reply = await tellOutcome(api.switchChatMoment(request), {
      refused: '切换失败，请重试',
      failed: '切换失败，请重试',
      isYes: hasAgreed,
      isMade: () => isTakenUp(entry),
      tell: showAlert,
    })
    next.value = undefined
    if (!reply) return
    isUnsure = false
    const data = dataOf(reply)
    const { type: moment_type, id: moment_id, title: moment_title } = entry
    session.value = { ...session.value, moment_type, moment_id, ...recordIn(data.session) }
    snapshot.value = { moment_title, ...recordIn(data.snapshot) }
    isOpen.value = false
    notice.value = `已切换至：${entry.title}`
    hideLater()
  }

  return {
    isOpen,
    next,
    notice,
    label: computed(() => memoryLabel(session.value, snapshot.value)),
    hasMemory: computed(() => type.value !== 'none'),
    isCurrent,
    switchMemoryMoment,
  }
}
