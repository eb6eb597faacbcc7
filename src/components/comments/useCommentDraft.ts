import { computed, reactive, watch, type Ref } from 'vue'
import type { Comment } from '@/api/records/comment'
import { draftStore } from '@/composables/draft-store'
import { hideKeyboard } from '@/platform/system'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import type { CommentOptions } from './comment-options'
import { serviceReplyOrAlert } from './reactions'
import type { CommentSubject, CommentState } from './useComments'

export interface CommentDraft {
  text: string
  /** The comment to which the user replies. */
  answered?: Comment
  /**
   * The top-level comment of the thread to which the reply belongs. If the user replies to the top-level comment
   * itself, `thread` and `answered` are the same comment.
   */
  thread?: Comment
}

const withoutReplies = (comment?: Comment) => comment && { ...comment, replies: undefined }

/**
 * The ids of the subjects (such as a character's post) on which a comment is being sent. All pages share this set,
 * since a page may be closed and opened again before the reply arrives.
 */
const sendingSubjectIds = reactive(new Set<unknown>())

/**
 * The comment that the user is writing on a subject, such as a character's post. It is stored on the device until the
 * service has accepted it.
 */
export function useCommentDraft(
  subject: Ref<CommentSubject | undefined>,
  options: CommentOptions,
  { post, findPosted }: Pick<CommentState, 'post' | 'findPosted'>,
) {
  const drafts = draftStore<CommentDraft>('comment')
  const subjectId = () => subject.value?.id
  const draft = computed<CommentDraft>(() => drafts.get(subjectId()) ?? { text: '' })
  function updateDraft(changed: Partial<CommentDraft>) {
    const newDraft = { ...draft.value, ...changed }
    if (newDraft.text || newDraft.answered) drafts.set(subjectId(), newDraft)
    else drafts.delete(subjectId())
  }
  const commentInput = computed({ get: () => draft.value.text, set: (text) => updateDraft({ text }) })
  const sending = computed(() => sendingSubjectIds.has(subjectId()))
  /** Does nothing while the comment is being sent. If this fails, the next attempt must reply to the same comment. */
  function setAnsweredComment(answered?: Comment, thread = answered) {
    if (sending.value) return
    updateDraft({ answered: withoutReplies(answered), thread: withoutReplies(thread) })
  }

  const trimDraft = (typedDraft: CommentDraft) => ({ ...typedDraft, text: typedDraft.text.trim() })
  const deleteSentDraft = (sentSubjectId: unknown, { text }: CommentDraft) =>
    drafts.get(sentSubjectId)?.text === text && drafts.delete(sentSubjectId)

  /** Deletes a stored draft that was already sent. The app may have been closed before the reply arrived. */
  async function deleteIfPosted(sentSubjectId: unknown, typedDraft: CommentDraft) {
    if (await findPosted(trimDraft(typedDraft)).catch(() => undefined))
      deleteSentDraft(sentSubjectId, typedDraft)
  }
  watch(
    subject,
    (newSubject) => {
      const { value } = draft
      if (!value.text.trim()) drafts.delete(subjectId())
      else if (newSubject && !newSubject.answeredComment && !sending.value)
        void deleteIfPosted(subjectId(), value)
      if (newSubject?.answeredComment) setAnsweredComment(newSubject.answeredComment)
    },
    { immediate: true },
  )

  /** Resolves with the comment that was sent, or with undefined if it was not sent. */
  async function send(): Promise<CommentDraft | undefined> {
    const [sentSubjectId, typedDraft] = [subjectId(), draft.value]
    const sentDraft = trimDraft(typedDraft)
    if (sending.value || !sentDraft.text) return
    if (!hasLoginToken()) return void confirmLogin('评论', { returnsToPage: true })

    const [failedText, refusedText] = options.failureTexts.add
    sendingSubjectIds.add(sentSubjectId)
    const reply = await serviceReplyOrAlert(post(sentDraft), failedText, refusedText, options.isAccepted)
    if (reply) deleteSentDraft(sentSubjectId, typedDraft)
    if (reply) await options.showSentMessage?.(reply)
    sendingSubjectIds.delete(sentSubjectId)
    if (!reply) return
    hideKeyboard()
    return sentDraft
  }

  return { draft, commentInput, sending, setAnsweredComment, send }
}
