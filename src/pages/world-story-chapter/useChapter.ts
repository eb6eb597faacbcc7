import { promiseTimeout } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { describeLoadFailure } from '@/api/load-failure'
import type { ApiReply, Id } from '@/api/records/reply'
import type { CastMember, WorldChapter } from '@/api/records/world-story'
import {
  isRefused,
  isSuccess,
  listOrEmpty,
  parseRecord,
  recordOrEmpty,
  replyData,
  replyText,
} from '@/api/replies'
import { withoutLoginPage } from '@/api/service-client'
import { detailsReloader, updateDetails } from '@/components/editor/reload-details'
import { usePoll } from '@/composables/usePoll'
import { usePage } from '@/platform/page-hooks'

const notFound = 404
const maxOwnerWaitMs = 3000
const factFields = [
  'is_locked',
  'audit_status',
  'title',
  'chapter_title',
  'outline',
  'chapter_outline',
  'target_word_count',
  'max_words',
] as const
const factsOf = (record: WorldChapter) => Object.fromEntries(factFields.map((name) => [name, record[name]]))

/**
 * Loads a chapter and its characters from the service. `onLoaded` receives the whole record, including the text and
 * what AI has found in it (`intelligence_json`).
 */
export function useChapter(onLoaded: (record: WorldChapter) => void) {
  const currentChapterId = Math.max(Number.parseInt(usePage().query.id ?? '', 10) || 0, 0)
  const chapter = ref<WorldChapter | null>(null)
  const cast = shallowRef<CastMember[]>([])
  const loading = ref(false)
  /** Why the chapter could not be loaded. Empty if there was no error. */
  const failure = ref('')
  /** True if the chapter was deleted or is not public, so that a retry is pointless. */
  const cannotRetry = ref(false)

  /** True if the story belongs to somebody else: the user can read the chapter, but not edit it. */
  const isReader = ref(false)
  const isLocked = ({ is_locked, audit_status = '' }: WorldChapter) =>
    Number(is_locked) === 1 || ['pending', 'approved'].includes(audit_status)
  const locked = computed(() => chapter.value !== null && isLocked(chapter.value))

  /** Loads the chapter. Some replies contain it in `data`, others are the chapter itself. */
  async function fetchChapter(): Promise<WorldChapter> {
    const reply: ApiReply = await api.getWorldChapterDetail({ chapter_id: currentChapterId })
    const { code, success, msg, message, data, ...otherFields } = recordOrEmpty(reply)
    const record: Partial<WorldChapter> = parseRecord(data) ?? otherFields
    const isEmpty = !Object.keys(record).length
    if (isEmpty || isRefused({ code, success }))
      throw { code, msg: replyText({ msg, message }, '加载章节失败') }
    return record as WorldChapter
  }

  async function loadChapter() {
    loading.value = true
    failure.value = ''
    cannotRetry.value = false
    try {
      const record = await fetchChapter()
      // Other users can only open a chapter that is in review or published, and such a chapter is locked. So an
      // unlocked chapter belongs to the current user, and its owner need not be checked.
      if (isLocked(record) && record.story_id) {
        isReader.value = true
        await Promise.race([checkOwner(record.story_id), promiseTimeout(maxOwnerWaitMs)])
      }
      cast.value = listOrEmpty(record.appearing_characters)
      onLoaded(record)
      chapter.value = record
    } catch (error: any) {
      const { reason, isFinal } = describeLoadFailure(error)
      failure.value = reason || '加载章节失败，请稍后重试'
      cannotRetry.value = isFinal
    } finally {
      loading.value = false
    }
  }

  const loadAgain = detailsReloader(
    () => chapter.value && factsOf(chapter.value),
    () => withoutLoginPage(fetchChapter),
  )
  /**
   * Loads the chapter again, and updates everything except its text. The user may have changed its outline on another
   * device, or submitted its comic for review, which also locks the chapter. Resolves with the whole record.
   */
  async function refreshFacts() {
    const record = await loadAgain()
    updateDetails(chapter.value!, factsOf(record))
    return record
  }

  const loadStory = async ({ story_id }: WorldChapter) => {
    const reply = story_id ? await api.getStoryDetail({ story_id }).catch(() => null) : null
    return replyData(reply)
  }

  /**
   * Sets `isReader`. If the service does not reply soon, the text does not wait for it: the page then shows the buttons
   * for authors as soon as it knows that the story belongs to the user. If a request fails, the next one is sent two
   * seconds later.
   */
  const { start: checkOwner } = usePoll((story_id: Id) => api.getStoryDetail({ story_id }), {
    handleReply(reply) {
      isReader.value = !Number(replyData(reply).is_creator)
      return isSuccess(reply)
    },
    intervalMs: 2000,
    maxRequests: 30,
  })

  /** If the chapter lists no characters, uses those of its story. */
  async function loadCast() {
    if (cast.value.length || !chapter.value) return
    const { main_characters, supporting_characters } = await loadStory(chapter.value)
    cast.value = [...listOrEmpty(main_characters), ...listOrEmpty(supporting_characters)].map(
      ({ id, name, occupation, portrait_url, portrait_thumb_url }) => ({
        character_id: id,
        name,
        occupation,
        portrait_url,
        portrait_thumb_url,
      }),
    )
  }

  /** Whether the service has saved `change`. Used when the reply to a save was lost. */
  async function checkSaved(change: Partial<WorldChapter>) {
    const record = await fetchChapter().catch(() => undefined)
    return Object.entries(change).every(([name, value]) => record?.[name as keyof WorldChapter] === value)
  }

  /** Whether the chapter has been deleted. Used when the reply to the deletion was lost. */
  const checkDeleted = () =>
    fetchChapter().then(
      () => false,
      (failure) => Number(failure?.code) === notFound,
    )

  return {
    currentChapterId,
    chapter,
    cast,
    loading,
    failure,
    cannotRetry,
    isReader,
    locked,
    loadChapter,
    refreshFacts,
    loadCast,
    checkSaved,
    checkDeleted,
  }
}
