import { useMemoize } from '@vueuse/core'
import { computed, ref } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import type { WritingReply } from '../records'
import { writingV2Request } from '../request'
import { requireLogin, session } from '../session'

interface Fields {
  [name: string]: unknown
}
interface NewReply extends Fields {
  post_id: Id
  /** 0 for one that answers no other. */
  parent_id: Id
  text: string
}

interface Sending {
  /** What readers act on. Nothing is sent while it is not there. */
  post: () => { id: Id; replies?: WritingReply[] } | undefined
  /** Shows how things stand after an action. Its failure is nobody's concern. */
  reload: () => Promise<unknown>
  /** What the reader is told when the service has taken something. */
  successText: (action: string, body: Fields) => string | undefined
  /** Takes an empty text as well, when there is nothing to tell any more. */
  showMessage: (text: string) => void
  /** With what the service has answered, before anything is loaded again. */
  onSuccess?: (action: string, body: Fields, data: any) => void
  /** Asked after `reload` when nobody has said yes or no, since it may have been done all the same. */
  isDone?: (action: string, body: Fields) => boolean
  /** Where a comment would stand now. */
  loadReplies?: (body: NewReply) => Promise<WritingReply[] | undefined>
}

const repliesToPost = async ({ post_id }: NewReply) =>
  (await writingV2Request<{ replies?: WritingReply[] }>('detail', { id: post_id })).replies

/**
 * What readers do with a post, one action at a time: judge, comment, report.
 *
 *     const { working, send } = useSender({ post: () => item.value, reload, taken, tell })
 *     if (await send('reply', { text, parent_id: 0 })) clear()
 */
export function usePostActions({
  post,
  reload,
  successText: taken,
  showMessage: tell,
  onSuccess,
  isDone = () => false,
  loadReplies = repliesToPost,
}: Sending) {
  /** The action that is on its way; empty when none is. */
  const sending = ref('')
  /** Nobody decides by how it stood before their last action. What they have gone on to is not held up. */
  const renewed = ref<Id>()
  const working = computed(() => Boolean(sending.value || (renewed.value && renewed.value === post()?.id)))

  const senderTo = useMemoize((id: Id) =>
    sendOnce<NewReply, WritingReply>({
      send: async (body) => ({ code: 200, data: await writingV2Request('reply', {}, body) }),
      existingRows: () => listOrEmpty(post()?.replies),
      loadRows: async (body) => ({ code: 200, data: (await loadReplies(body)) ?? [] }),
      isCreatedFrom: ({ author_id, parent_id, body: text }, sent) =>
        isSameId(author_id, session.userId) &&
        isSameId(parent_id || 0, sent.parent_id) &&
        isSameTitle(text, sent.text),
      confirmsCreation: isSuccess,
      ...pendingOnDevice(`unanswered_reply:${id}`),
    }),
  )
  const sendReply = (body: NewReply) => senderTo(body.post_id)(body)

  const request = async (action: string, body: Fields) =>
    action === 'reply' ? (await sendReply(body as NewReply)).data : writingV2Request(action, {}, body)

  async function renew() {
    const id = post()?.id
    renewed.value = id
    await reload().catch(() => {})
    if (renewed.value === id) renewed.value = undefined
  }

  /** Why the service has not taken it; nothing when it has. */
  async function attempt(action: string, body: Fields): Promise<string | undefined> {
    try {
      const answer = await request(action, body)
      onSuccess?.(action, body, answer)
      void renew()
    } catch (failure) {
      const { message } = failure as ApiError
      const mayBeDone = isOutcomeUnknown(failure as ApiError)
      // A refused vote may have been given elsewhere.
      if (mayBeDone || body.reaction === 'vote') await renew()
      return mayBeDone && isDone(action, body) ? undefined : message
    }
  }

  /** True when the service has taken it. */
  async function send(action: string, fields: Fields): Promise<boolean> {
    const subject = post()
    if (working.value || !subject || !requireLogin(tell)) return false
    sending.value = action
    tell('')
    const body = { post_id: subject.id, ...fields }
    const failure = await attempt(action, body)
    sending.value = ''
    tell(failure ?? taken(action, body) ?? '')
    return failure === undefined
  }

  return { working, sending, send }
}
