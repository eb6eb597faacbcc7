import { inject, provide, ref, shallowRef, type InjectionKey } from 'vue'
import type { Id } from '@/api/records/reply'
import type { PostReaction, PostComment } from '../../records'
import { requireLogin } from '../../session'
import { reactionState } from '../../shared/reactions'
import { usePostActions } from '../../shared/usePostActions'

interface ReportTarget {
  /** The id of the reported answer or comment; 0 for the topic itself. */
  id: Id
  kind: '话题' | '回答' | '评论'
  /** The reported text. Its beginning is shown above the form. */
  text?: string
}

const successTexts: Record<string, string> = { reply: '评论已发送', report: '举报已提交' }

/** What the actions are about: a topic, or one of its answers. */
interface Subject {
  topic: () => { id: Id } | undefined
  /** The topic or answer that the user can like, add to the favourites and comment on. */
  target: () => { reactions?: PostReaction[]; replies?: PostComment[] } | undefined
  /** The service's action that likes the target or adds it to the favourites. `answer_id` is only set for answers. */
  reactionRequest: () => { action: string; answer_id?: Id }
  reload: () => Promise<unknown>
  loadReplies?: () => Promise<PostComment[] | undefined>
}

function createDiscussionActions({ topic, target, reactionRequest, reload, loadReplies }: Subject) {
  /** The result of the last action, as a text for the user. */
  const message = ref('')
  const showMessage = (text: string) => void (message.value = text)
  const hasReaction = (name: unknown) => reactionState(target(), name as 'like' | 'favorite').hasUserReacted

  const { isPostBusy, currentAction, send } = usePostActions({
    post: () => topic() && target() && { id: topic()!.id, replies: target()!.replies },
    reload,
    loadReplies,
    successText: (action) => successTexts[action],
    showMessage,
    isDone: (_, { reaction, enabled }) => Boolean(reaction) && hasReaction(reaction) === enabled,
  })

  function toggleReaction(reaction: 'like' | 'favorite') {
    const { action, ...fields } = reactionRequest()
    return send(action, { reaction, enabled: !hasReaction(reaction), ...fields })
  }

  /**
   * What the user reports. It stays set after the sheet was closed, because the sheet still shows it while it slides
   * out.
   */
  const reportTarget = shallowRef<ReportTarget>()
  const isReportOpen = ref(false)
  function openReport(newTarget: ReportTarget) {
    if (!requireLogin(showMessage)) return
    showMessage('')
    reportTarget.value = newTarget
    isReportOpen.value = true
  }

  function closeReport() {
    showMessage('')
    isReportOpen.value = false
  }

  return {
    message,
    showMessage,
    isPostBusy,
    currentAction,
    send,
    toggleReaction,
    reportTarget,
    isReportOpen,
    openReport,
    closeReport,
  }
}

const key: InjectionKey<ReturnType<typeof createDiscussionActions>> = Symbol('discussion')

/** Lets the components of the page like, report and comment on a topic or an answer, or add it to the favourites. */
export function provideDiscussionActions(subject: Subject) {
  const actions = createDiscussionActions(subject)
  provide(key, actions)
  return actions
}

export const useDiscussionActions = () => inject(key)!
