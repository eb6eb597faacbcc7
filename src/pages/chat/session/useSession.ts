import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { isReplyLost } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { ChatOpening, ChatSession, MemorySnapshot } from '@/api/records/chat'
import type { OcCharacter } from '@/api/records/oc-character'
import { isSuccess, replyData, listOrEmpty, numberOrZero, recordOrEmpty } from '@/api/replies'
import { useCurrentUser } from '@/composables/useCurrentUser'
import { useStillWanted } from '@/composables/useStillWanted'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page-hooks'
import { goBackOrHome, navigateTo } from '@/platform/pages'
import { resolveAssetUrl } from '@/shell/asset-url'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readMessages } from '../messages/fetch-messages'
import type { Messages } from '../messages/useMessages'
import { findCharacterId } from './find-character'
import { useGreeting } from './useGreeting'

/** Opens the chat: loads the session, the character, suggested replies and the credits. */
export function useSession(messages: Messages) {
  const { query } = usePage()
  const isWanted = useStillWanted()
  const state = ref<'loading' | 'open' | 'failed'>('loading')
  const loadFailure = ref({ reason: '', isFinal: false })
  const characterId = ref(0)
  const chatSession = ref<Partial<ChatSession>>({})
  const character = ref<Partial<OcCharacter>>({})
  const memorySnapshot = ref<MemorySnapshot>({})
  const suggestedReplies = shallowRef<string[]>([])
  const wordBalance = ref(0)
  const greeting = useGreeting(messages)

  const currentUser = useCurrentUser()
  const chatUserAvatar = ref('')
  const userAvatar = computed(() => resolveAssetUrl(chatUserAvatar.value || currentUser.user.value.avatar))

  const portrait = computed(() =>
    resolveAssetUrl(character.value.portrait_thumb_url || character.value.portrait_url),
  )

  /** The service sends the new balance with every reply that costs credits. */
  function updateBalance({ word_balance }: { word_balance?: number | string | null }) {
    wordBalance.value = numberOrZero(word_balance ?? wordBalance.value)
  }

  /** Loads the balance of credits. Call this after a lost reply, which would have contained the new balance. */
  async function loadBalance() {
    const reply = await api.getBalance().catch(() => null)
    const { word_count, user } = replyData(reply)
    updateBalance({ word_balance: recordOrEmpty(user).word_count ?? word_count })
  }

  function showChat(chatData: ChatOpening) {
    chatSession.value = recordOrEmpty(chatData.session)
    character.value = recordOrEmpty(chatData.character)
    memorySnapshot.value = recordOrEmpty(chatData.snapshot)
    suggestedReplies.value = listOrEmpty(chatData.suggestions)
    updateBalance(chatData)
    messages.mergeLatest(readMessages(chatData.messages))
    chatUserAvatar.value = chatData.user_avatar || chatSession.value.user_avatar || ''
    if (!userAvatar.value) void currentUser.refreshUser()
    if (Number(chatData.generating) === 1) void greeting.waitAndShow(chatSession.value.id!)
  }

  async function askForLogin(text: string) {
    state.value = 'failed'
    if (await showConfirm(text)) await navigateTo('/pages/login/login', hasLoginToken() ? {} : { returns: 1 })
  }

  async function loadChatSession() {
    if (!hasLoginToken()) return askForLogin('请先登录后再和角色对话，是否前往登录？')
    state.value = 'loading'
    characterId.value ||= await findCharacterId(query)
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
      .catch((failure) => (isReplyLost(failure) ? { code: 0 } : failure))
    if (!isWanted()) return
    if (isSuccess(reply)) {
      showChat(replyData(reply))
      state.value = 'open'
      return
    }
    state.value = 'failed'
    // If the login has expired, the API client has already opened the login page.
    if (!hasLoginToken()) return
    if (!reply || Number(reply.code) === 401) return askForLogin('登录状态已过期，请重新登录')
    loadFailure.value = describeLoadFailure(reply)
    await showAlert(loadFailure.value.reason || '加载失败，请重试')
  }

  onAppEvent('loginSuccess', () => {
    if (state.value === 'failed') void loadChatSession()
  })
  void loadChatSession()

  return {
    state,
    /** Why the chat could not be opened, and whether retrying is pointless. */
    loadFailure,
    characterId,
    chatSession,
    character,
    memorySnapshot,
    suggestedReplies,
    wordBalance,
    isGreetingPending: greeting.isPending,
    portrait,
    userAvatar,
    updateBalance,
    loadBalance,
    loadChatSession,
  }
}

export type Session = ReturnType<typeof useSession>
