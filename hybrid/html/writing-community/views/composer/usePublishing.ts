import { ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId, rowsOrEmpty } from '@/api/replies'
import { findOrConfirmRetry } from '@/composables/find-or-confirm-retry'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import type { WritingPost } from '../../records'
import { writingV2Request } from '../../request'
import type { Draft } from './draft'
import type { Mode } from './modes'

/** A draft as the service takes it. */
export interface Content {
  title?: string
  [field: string]: unknown
}

/** What its author did there, by ids of their own: `id` of an answer is that of its topic. */
interface Deed extends WritingPost {
  post_id: Id | null
}

/**
 * Sends a draft. One that was sent without an answer may stand in the community, with its bounty frozen: it is looked
 * for among the author's records before anything is said, and before it is sent again.
 */
export function usePublishing({ photos, attempt, words }: Draft, mode: Mode, topic: string | undefined) {
  const sending = ref(false)
  let known: Deed[] | null = null

  async function loadDeeds(): Promise<Deed[]> {
    const page = await writingV2Request('list', mode.records)
    return rowsOrEmpty<WritingPost>(page).map((row) => ({
      ...row,
      post_id: row.id,
      id: row.activity_kind === 'answer' ? `answer ${row.answer_id}` : row.id,
    }))
  }
  const noteDeeds = async () => void (known = await loadDeeds())
  if (!attempt.unanswered) noteDeeds().catch(() => {})

  const isCreatedFrom = ({ activity_kind, post_id, title }: Deed) =>
    topic
      ? activity_kind === 'answer' && isSameId(post_id, topic)
      : activity_kind !== 'answer' && isSameTitle(title, JSON.parse(attempt.sent).title)

  function bodyOf(content: Content) {
    if (!mode.isForm && !photos.value.length) return content
    const form = new FormData()
    form.append('draft', JSON.stringify(content))
    photos.value.forEach(({ blob, name }) => form.append('images[]', blob, name))
    return form
  }

  const send = sendOnce<Content, Deed>({
    send: async (content) => {
      attempt.sent = JSON.stringify(words)
      const action = topic ? 'discussion_create_answer' : 'create'
      return { code: 200, data: await writingV2Request(action, {}, bodyOf(content)) }
    },
    existingRows: () => known,
    loadRows: async () => ({ code: 200, data: await loadDeeds() }),
    isCreatedFrom,
    confirmsCreation: isSuccess,
    // Its author may have changed a word since: it is the same draft.
    compareBy: () => '',
    beforeRetry: findOrConfirmRetry,
    pending: attempt.unanswered,
    storePending: (unanswered) => void (attempt.unanswered = unanswered),
  })

  /** What has been created. `isFormer`: of the words as they were sent before, not as they are now. */
  async function publish(content: Content): Promise<{ created: any; isFormer: boolean }> {
    sending.value = true
    try {
      // What was there tells later what is new. Without it a repeat is asked about, unless nothing has ever left.
      if (!known && !attempt.unanswered)
        await noteDeeds().catch((failure) => {
          if (!navigator.onLine) throw failure
        })
      const { data } = await send(content)
      known = null
      return { created: data, isFormer: attempt.sent !== JSON.stringify(words) }
    } finally {
      sending.value = false
    }
  }

  return { sending, publish }
}
