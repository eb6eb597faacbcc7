import { ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId, rowsOrEmpty } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import type { WritingPost } from '../../records'
import { writingV2Request } from '../../request'
import type { Draft } from './draft'
import type { Mode } from './modes'

/** A draft in the format that the service expects. */
export interface PostContent {
  title?: string
  [field: string]: unknown
}

/**
 * A row in the list of the author's own posts and answers. For an answer, the service sends the topic's id as `id`.
 * The app keeps the topic's id in `post_id`, and gives the row an `id` of its own, such as `answer 12`.
 */
interface OwnPost extends WritingPost {
  post_id: Id | null
}

/**
 * Publishes a draft. If the service's reply is lost, the post may exist all the same. Sending the draft again would
 * then create a second post, and a second bounty if the author has offered one for help. So the app looks for the
 * post in the author's list before it shows an error or sends the draft again.
 */
export function usePublishing(
  { photos, lastAttempt, fields }: Draft,
  mode: Mode,
  topicId: string | undefined,
) {
  const sending = ref(false)
  let existingPosts: OwnPost[] | null = null

  async function loadOwnPosts(): Promise<OwnPost[]> {
    const page = await writingV2Request('list', mode.ownListQuery)
    return rowsOrEmpty<WritingPost>(page).map((row) => ({
      ...row,
      post_id: row.id,
      id: row.activity_kind === 'answer' ? `answer ${row.answer_id}` : row.id,
    }))
  }

  async function loadExistingPosts() {
    existingPosts = await loadOwnPosts()
  }
  if (!lastAttempt.unanswered) loadExistingPosts().catch(() => {})

  /**
   * Loads the author's posts before the draft is sent. If the reply to the draft is lost, the app can then tell which
   * post is new. If the posts cannot be loaded, the draft is sent anyway, and the user is asked before a retry. If
   * the phone is offline, the draft is not sent.
   */
  async function ensureExistingPosts() {
    if (existingPosts || lastAttempt.unanswered) return
    try {
      await loadExistingPosts()
    } catch (failure) {
      if (!navigator.onLine) throw failure
    }
  }

  /** Whether a post of the author was created from this draft. Answers have no title, so their topic is compared. */
  function isCreatedFrom({ activity_kind, post_id, title }: OwnPost) {
    const isAnswer = activity_kind === 'answer'
    if (topicId) return isAnswer && isSameId(post_id, topicId)
    return !isAnswer && isSameTrimmed(title, JSON.parse(lastAttempt.sent).title)
  }

  function bodyOf(content: PostContent) {
    if (!mode.alwaysFormData && !photos.value.length) return content
    const form = new FormData()
    form.append('draft', JSON.stringify(content))
    photos.value.forEach(({ blob, name }) => form.append('images[]', blob, name))
    return form
  }

  const send = createOnceSender<PostContent, OwnPost>({
    send: async (content) => {
      lastAttempt.sent = JSON.stringify(fields)
      const action = topicId ? 'discussion_create_answer' : 'create'
      return { code: 200, data: await writingV2Request(action, {}, bodyOf(content)) }
    },
    existingRows: () => existingPosts,
    loadRows: async () => ({ code: 200, data: await loadOwnPosts() }),
    isCreatedFrom,
    confirmsCreation: isSuccess,
    // Every attempt counts as the same post, even if the text was edited in between.
    retryKey: () => '',
    pending: lastAttempt.unanswered,
    storePending: (unanswered) => void (lastAttempt.unanswered = unanswered),
  })

  /**
   * Returns the created post. `lacksLatestEdits` is true if an earlier attempt has created it, without the latest edits.
   */
  async function publish(content: PostContent): Promise<{ created: any; lacksLatestEdits: boolean }> {
    sending.value = true
    try {
      await ensureExistingPosts()
      const { data } = await send(content)
      existingPosts = null
      return { created: data, lacksLatestEdits: lastAttempt.sent !== JSON.stringify(fields) }
    } finally {
      sending.value = false
    }
  }

  return { sending, publish }
}
