import { useMemoize } from '@vueuse/core'
import { computed, ref } from 'vue'
import { cancelledText } from '@/api/failure-keywords'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { PostComment } from '../records'
import { writingV2Request } from '../request'
import { requireLogin, session } from '../session'

interface Fields {
  [name: string]: unknown
}
interface NewReply extends Fields {
  post_id: Id
  /** The comment or answer that is replied to; 0 for a comment on the post itself. */
  parent_id: Id
  text: string
}

interface PostActionsOptions {
  /** The post that the user sees. Nothing is sent while it is undefined. */
  post: () => { id: Id; replies?: PostComment[] } | undefined
  /** Loads the post again after an action. If this fails, the user is only told the result of the action. */
  reload: () => Promise<unknown>
  /** The message after an action that the service has accepted. */
  successText: (action: string, body: Fields) => string | undefined
  /** Shows the result of an action to the user. An empty text removes the previous message. */
  showMessage: (text: string) => void
  /** Runs after a success, before the post is loaded again. `data` is what the service has replied. */
  onSuccess?: (action: string, body: Fields, data: any) => void
  /**
   * Whether the post, which was just loaded again, shows that the service has carried out the action. Used if the
   * service's reply to the action was lost.
   */
  isDone?: (action: string, body: Fields) => boolean
  /**
   * Loads the comments again if the service's reply to a new comment was lost, to find out whether the comment was
   * saved. Set this for comments on an answer. By default, the comments on the post itself are loaded.
   */
  loadReplies?: (body: NewReply) => Promise<PostComment[] | undefined>
}

const loadPostReplies = async ({ post_id }: NewReply) =>
  (await writingV2Request<{ replies?: PostComment[] }>('detail', { id: post_id })).replies

/**
 * Sends what a reader does with a post, such as voting, commenting or reporting it, one action at a time.
 *
 *     const { isPostBusy, send } = usePostActions({ post: () => post.value, reload, successText, showMessage })
 *     if (await send('reply', { text, parent_id: 0 })) clear()
 */
export function usePostActions({
  post,
  reload,
  successText,
  showMessage,
  onSuccess,
  isDone = () => false,
  loadReplies = loadPostReplies,
}: PostActionsOptions) {
  /** The name of the action that is being sent; empty if there is none. */
  const currentAction = ref('')
  /**
   * The post that is being loaded again after an action. Until it arrives, the user sees outdated numbers, so no
   * other action can be sent for this post. Other posts are not blocked.
   */
  const reloadingPost = ref<Id>()
  const isPostBusy = computed(() =>
    Boolean(currentAction.value || (reloadingPost.value && reloadingPost.value === post()?.id)),
  )

  const replySenderFor = useMemoize((id: Id) =>
    createOnceSender<NewReply, PostComment>({
      send: async (body) => ({ code: 200, data: await writingV2Request('reply', {}, body) }),
      existingRows: () => listOrEmpty(post()?.replies),
      loadRows: async (body) => ({ code: 200, data: (await loadReplies(body)) ?? [] }),
      isCreatedFrom: ({ author_id, parent_id, body: text }, sent) =>
        isSameId(author_id, session.userId) &&
        isSameId(parent_id || 0, sent.parent_id) &&
        isSameTrimmed(text, sent.text),
      confirmsCreation: isSuccess,
      ...pendingOnDevice(`unanswered_reply:${id}`),
    }),
  )
  const sendReply = (body: NewReply) => replySenderFor(body.post_id)(body)

  const requestAction = async (action: string, body: Fields) =>
    action === 'reply' ? (await sendReply(body as NewReply)).data : writingV2Request(action, {}, body)

  async function reloadPost() {
    const id = post()?.id
    reloadingPost.value = id
    await reload().catch(() => {})
    if (reloadingPost.value === id) reloadingPost.value = undefined
  }

  /**
   * Sends an action. Resolves with undefined after a success, with the reason if it has failed, and with an empty text
   * if the user has declined to send it again.
   */
  async function sendAndReload(action: string, body: Fields): Promise<string | undefined> {
    try {
      const replyData = await requestAction(action, body)
      onSuccess?.(action, body, replyData)
      void reloadPost()
    } catch (failure) {
      const { message } = failure as ApiError
      if (message === cancelledText) return ''
      const mayBeDone = isOutcomeUnknown(failure as ApiError)
      // A vote may be refused because the user has already voted on another device. Then the post has to show that
      // vote.
      if (mayBeDone || body.reaction === 'vote') await reloadPost()
      return mayBeDone && isDone(action, body) ? undefined : message
    }
  }

  /**
   * Sends an action for the post and shows the result to the user. Resolves with true if the service has accepted it.
   */
  async function send(action: string, fields: Fields): Promise<boolean> {
    const subject = post()
    if (isPostBusy.value || !subject || !requireLogin(showMessage)) return false
    currentAction.value = action
    showMessage('')
    const body = { post_id: subject.id, ...fields }
    const failure = await sendAndReload(action, body)
    currentAction.value = ''
    showMessage(failure ?? successText(action, body) ?? '')
    return failure === undefined
  }

  return { isPostBusy, currentAction, send }
}
