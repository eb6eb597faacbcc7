import { computed, reactive, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import { draftStore } from '@/composables/draft-store'
import { hideKeyboard } from '@/platform/system'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import type { CommentOptions } from './comment-options'
import { replyOrAlert } from './reactions'
import type { CommentSubject, Talk } from './useComments'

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
  manner: CommentOptions,
  { post, findPosted }: Pick<Talk, 'post' | 'findPosted'>,
) {
  const words = draftStore<CommentDraft>('comment')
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

  const sending = computed(() => underway.has(about()))
  const trimmed = (written: CommentDraft) => ({ ...written, text: written.text.trim() })
  const drop = (place: unknown, { text }: CommentDraft) =>
    words.get(place)?.text === text && words.delete(place)

  /** The phone may have closed the app before the service could say that it has it. */
  async function dropPosted(place: unknown, written: CommentDraft) {
    if (await findPosted(trimmed(written)).catch(() => undefined)) drop(place, written)
  }
  watch(
    subject,
    (now) => {
      const { value } = draft
      if (!value.text.trim()) words.delete(about())
      else if (now && !now.answered && !sending.value) void dropPosted(about(), value)
      if (now?.answered) answer(now.answered)
    },
    { immediate: true },
  )

  /** What is on its way may still be refused. */
  const discard = () => !sending.value && words.delete(about())

  /** Resolves with what was sent; with nothing while it has not been. */
  async function send(): Promise<CommentDraft | undefined> {
    const [place, written] = [about(), draft.value]
    const sent = trimmed(written)
    if (sending.value || !sent.text) return
    if (!hasLoginToken()) return void confirmLogin('评论', { returns: true })

    const [whenFailed, whenRefused] = manner.failures.add
    underway.add(place)
    const said = await replyOrAlert(post(sent), whenFailed, whenRefused, manner.isAccepted)
    if (said) drop(place, written)
    if (said) await manner.showSentMessage?.(said)
    underway.delete(place)
    if (!said) return
    hideKeyboard()
    return sent
  }

  return { draft, text, sending, answer, discard, send }
}
