import { ref, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import type { ApiReply, Id } from '@/api/records/reply'
import { hideKeyboard } from '@/platform/system'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import type { CommentManner } from './comment-manner'
import { agreed } from './reactions'
import type { CommentSubject } from './useComments'

export interface CommentDraft {
  text: string
  answered?: Comment
  /** The comment below which the answered one stands. */
  thread?: Comment
}

/** What is being written about a subject. It stays until the service has taken it. */
export function useCommentDraft(
  subject: Ref<CommentSubject | undefined>,
  manner: CommentManner,
  post: (draft: CommentDraft) => Promise<ApiReply>,
) {
  const draft = ref<CommentDraft>({ text: '' })
  const sending = ref(false)

  /** A slip beside the sheet costs no words. */
  const kept = new Map<Id, CommentDraft>()
  watch(
    subject,
    (now) => {
      if (!now) return
      const before = kept.get(now.id)
      draft.value = before?.text.trim() ? before : { text: '' }
      if (now.answered) answer(now.answered)
      kept.set(now.id, draft.value)
    },
    { immediate: true },
  )
  /** What is on its way may still be refused. */
  const discard = () => !sending.value && kept.delete(subject.value!.id)

  function answer(answered?: Comment, thread = answered) {
    Object.assign(draft.value, { answered, thread })
  }

  /** Resolves with what was sent; with nothing while it has not been. */
  async function send(): Promise<CommentDraft | undefined> {
    const written = draft.value
    const sent = { ...written, text: written.text.trim() }
    if (sending.value || !sent.text) return
    if (!hasLoginToken()) return void confirmLogin('评论', { returns: true })

    const [whenFailed, whenRefused] = manner.failures.add
    sending.value = true
    const said = await agreed(post(sent), whenFailed, whenRefused, manner.hasTaken)
    if (said) await manner.tellSent?.(said)
    sending.value = false
    if (!said) return
    Object.assign(written, { text: '', answered: undefined, thread: undefined })
    hideKeyboard()
    return sent
  }

  return { draft, sending, answer, discard, send }
}
