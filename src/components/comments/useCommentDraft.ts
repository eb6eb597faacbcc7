import { computed, reactive, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import type { ApiReply } from '@/api/records/reply'
import { typedWords } from '@/composables/typed-words'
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

const withoutReplies = (comment?: Comment) => comment && { ...comment, replies: undefined }

/** The subjects of comments without an answer yet, also where the page has closed and is open again. */
const underway = reactive(new Set<unknown>())

/** What is being written about a subject. It stays until the service has taken it. */
export function useCommentDraft(
  subject: Ref<CommentSubject | undefined>,
  manner: CommentManner,
  post: (draft: CommentDraft) => Promise<ApiReply>,
) {
  const words = typedWords<CommentDraft>('comment')
  const about = () => subject.value?.id
  const draft = computed<CommentDraft>(() => words.get(about()) ?? { text: '' })
  function change(changed: Partial<CommentDraft>) {
    const next = { ...draft.value, ...changed }
    if (next.text || next.answered) words.set(about(), next)
    else words.delete(about())
  }
  const text = computed({ get: () => draft.value.text, set: (text) => change({ text }) })
  const answer = (answered?: Comment, thread = answered) =>
    change({ answered: withoutReplies(answered), thread: withoutReplies(thread) })

  watch(
    subject,
    (now) => {
      if (!draft.value.text.trim()) words.delete(about())
      if (now?.answered) answer(now.answered)
    },
    { immediate: true },
  )

  const sending = computed(() => underway.has(about()))
  /** What is on its way may still be refused. */
  const discard = () => !sending.value && words.delete(about())

  /** Resolves with what was sent; with nothing while it has not been. */
  async function send(): Promise<CommentDraft | undefined> {
    const [place, written] = [about(), draft.value]
    const sent = { ...written, text: written.text.trim() }
    if (sending.value || !sent.text) return
    if (!hasLoginToken()) return void confirmLogin('评论', { returns: true })

    const [whenFailed, whenRefused] = manner.failures.add
    underway.add(place)
    const said = await agreed(post(sent), whenFailed, whenRefused, manner.hasTaken)
    if (said && words.get(place)?.text === written.text) words.delete(place)
    if (said) await manner.tellSent?.(said)
    underway.delete(place)
    if (!said) return
    hideKeyboard()
    return sent
  }

  return { draft, text, sending, answer, discard, send }
}
