import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import { whyMissing } from '@/api/missing'
import type { ChatOpening, ChatSession, MemorySnapshot } from '@/api/records/chat'
import type { OcCharacter } from '@/api/records/oc-character'
import { accepted, dataOf, listIn, numberIn, recordIn } from '@/api/replies'
import { useOwnUser } from '@/composables/useOwnUser'
import { useStillWanted } from '@/composables/useStillWanted'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page-hooks'
import { goBackOrHome, navigateTo } from '@/platform/pages'
import { resolveAssetUrl } from '@/shell/asset-url'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readMessages } from '../messages/fetch-messages'
import type { Messages } from '../messages/useMessages'
import { findCharacter } from './find-character'
import { useGreeting } from './useGreeting'

/** Who talks with whom, what about, and what the user has to spend on it. */
export function useSession(messages: Messages) {
  const { query } = usePage()
  const isWanted = useStillWanted()
  const state = ref<'loading' | 'open' | 'failed'>('loading')
  const missing = ref({ reason: '', isFinal: false })
  const characterId = ref(0)
  const session = ref<Partial<ChatSession>>({})
  const character = ref<Partial<OcCharacter>>({})
  const snapshot = ref<MemorySnapshot>({})
  const suggestions = shallowRef<string[]>([])
  const wordBalance = ref(0)
  const greeting = useGreeting(messages)

  const own = useOwnUser()
  const givenAvatar = ref('')
  const userAvatar = computed(() => resolveAssetUrl(givenAvatar.value || own.user.value.avatar))

  const portrait = computed(() =>
    resolveAssetUrl(character.value.portrait_thumb_url || character.value.portrait_url),
  )

  /** Every paid reply says what is left. */
  function takeBalance({ word_balance }: { word_balance?: number | string | null }) {
    wordBalance.value = numberIn(word_balance ?? wordBalance.value)
  }

  /** Where a reply was lost, with what it said. */
  async function askBalance() {
    const reply = await api.getBalance().catch(() => null)
    const { word_count, user } = dataOf(reply)
    takeBalance({ word_balance: recordIn(user).word_count ?? word_count })
  }

  function take(opening: ChatOpening) {
    session.value = recordIn(opening.session)
    character.value = recordIn(opening.character)
    snapshot.value = recordIn(opening.snapshot)
    suggestions.value = listIn(opening.suggestions)
    takeBalance(opening)
    messages.joinLatest(readMessages(opening.messages))
    givenAvatar.value = opening.user_avatar || session.value.user_avatar || ''
    if (!userAvatar.value) void own.refresh()
    if (Number(opening.generating) === 1) void greeting.wait(session.value.id!)
  }

  async function askForLogin(text: string) {
    state.value = 'failed'
    if (await showConfirm(text)) await navigateTo('/pages/login/login', hasLoginToken() ? {} : { returns: 1 })
  }

  async function loadChatSession() {
    if (!hasLoginToken()) return askForLogin('请先登录后再和角色对话，是否前往登录？')
    state.value = 'loading'
    characterId.value ||= await findCharacter(query)
    if (!isWanted()) return
    if (!characterId.value) {
      await showAlert('未能识别角色，请从角色详情页发起对话')
      return goBackOrHome()
    }
    const { source = 'start', source_id } = query
    const reply = await api
      .getOrCreateChatSession({
        character_id: characterId.value,
        source,
        source_id: Math.trunc(Number(source_id)) || 0,
      })
      .catch((failure) => (isUnanswered(failure) ? { code: 0 } : failure))
    if (!isWanted()) return
    if (accepted(reply)) {
      take(dataOf(reply))
      state.value = 'open'
      return
    }
    state.value = 'failed'
    // The service client has opened the login page already.
    if (!hasLoginToken()) return
    if (!reply || Number(reply.code) === 401) return askForLogin('登录状态已过期，请重新登录')
    missing.value = whyMissing(reply)
    await showAlert(missing.value.reason || '加载失败，请重试')
  }

  onAppEvent('loginSuccess', () => void (state.value === 'failed' && loadChatSession()))
  void loadChatSession()

  return {
    state,
    /** Why there is no chat. */
    missing,
    characterId,
    session,
    character,
    snapshot,
    suggestions,
    wordBalance,
    isGreetingPending: greeting.isPending,
    portrait,
    userAvatar,
    takeBalance,
    askBalance,
    loadChatSession,
  }
}

export type Session = ReturnType<typeof useSession>
