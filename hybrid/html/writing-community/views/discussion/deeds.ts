import { inject, provide, ref, shallowRef, type InjectionKey } from 'vue'
import type { Id } from '@/api/records/reply'
import type { WritingReaction, WritingReply } from '../../records'
import { requireLogin } from '../../session'
import { markOn } from '../../shared/marks'
import { usePostActions } from '../../shared/usePostActions'

interface Reported {
  /** 0: the topic itself. */
  id: Id
  what: '话题' | '回答' | '评论'
  /** A reminder of what it says. */
  text?: string
}

const taken: Record<string, string> = { reply: '评论已发送', report: '举报已提交' }

interface Subject {
  topic: () => { id: Id } | undefined
  /** What they like and keep. */
  marked: () => { reactions?: WritingReaction[]; replies?: WritingReply[] } | undefined
  /** How the service is told of it. */
  react: () => { action: string; answer_id?: Id }
  reload: () => Promise<unknown>
  loadReplies?: () => Promise<WritingReply[] | undefined>
}

function createDeeds({ topic, marked, react, reload, loadReplies }: Subject) {
  /** What has come of the last one. */
  const message = ref('')
  const tell = (text: string) => void (message.value = text)
  const isMarked = (name: unknown) => markOn(marked(), name as 'like' | 'favorite').isOwn

  const { working, sending, send } = usePostActions({
    post: () => topic() && marked() && { id: topic()!.id, replies: marked()!.replies },
    reload,
    loadReplies,
    successText: (action) => taken[action],
    showMessage: tell,
    isDone: (_, { reaction, enabled }) => Boolean(reaction) && isMarked(reaction) === enabled,
  })

  function mark(reaction: 'like' | 'favorite') {
    const { action, ...fields } = react()
    return send(action, { reaction, enabled: !isMarked(reaction), ...fields })
  }

  /** Its words stay while the report goes down. */
  const reported = shallowRef<Reported>()
  const isReporting = ref(false)
  function openReport(what: Reported) {
    if (!requireLogin(tell)) return
    tell('')
    reported.value = what
    isReporting.value = true
  }

  function closeReport() {
    tell('')
    isReporting.value = false
  }

  return {
    message,
    tell,
    working,
    sending,
    send,
    mark,
    reported,
    isReporting,
    openReport,
    closeReport,
  }
}

const key: InjectionKey<ReturnType<typeof createDeeds>> = Symbol('deeds')

/** What readers do with a topic, or with one answer to it. */
export function provideDeeds(subject: Subject) {
  const deeds = createDeeds(subject)
  provide(key, deeds)
  return deeds
}

export const useDeeds = () => inject(key)!
