import { ref, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import type { Id } from '@/api/records/reply'
import { hideKeyboard } from '@/platform/system'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { agreed } from './reactions'
import type { CommentSubject } from './useComments'

interface Draft {
  text: string
  answered?: Comment
}

/** What is being written about a subject. It stays until the service has taken it. */
export function useCommentDraft(subject: Ref<CommentSubject | undefined>) {
  const draft = ref<Draft>({ text: '' })
  const sending = ref(false)

  /** A slip beside the sheet costs no words. */
  const kept = new Map<Id, Draft>()
  watch(subject, (now) => {
    const before = kept.get(now!.id)
    draft.value = before?.text.trim() ? before : { text: '' }
    if (now!.answered) draft.value.answered = now!.answered
    kept.set(now!.id, draft.value)
  })
  const discard = () => kept.delete(subject.value!.id)

  /** Resolves with what was sent; with nothing while it has not been. */
  async function send(): Promise<Draft | undefined> {
    const written = draft.value
    const sent = { ...written, text: written.text.trim() }
    if (sending.value || !sent.text) return
    if (!hasLoginToken()) return void confirmLogin('评论')

    const { add, count } = subject.value!
    sending.value = true
    const said = await agreed(add(sent.text, sent.answered), '评论失败', '评论失败，请重试')
    sending.value = false
    if (!said) return
    Object.assign(written, { text: '', answered: undefined })
    hideKeyboard()
    count(1)
    return sent
  }

  return { draft, sending, discard, send }
}
