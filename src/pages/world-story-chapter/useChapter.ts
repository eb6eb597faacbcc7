import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { describeLoadFailure } from '@/api/load-failure'
import type { ApiReply } from '@/api/records/reply'
import type { ChapterCharacter, WorldChapter } from '@/api/records/world-story'
import {
  replyData,
  nonEmptyRecord,
  parseRecord,
  isRefused,
  listOrEmpty,
  recordOrEmpty,
  replyText,
} from '@/api/replies'
import { usePage } from '@/platform/page-hooks'

const unknown = 404

/** The chapter as the service keeps it, and who appears in it. `onLoaded` takes what else the record holds. */
export function useChapter(onLoaded: (record: WorldChapter) => void) {
  const currentChapterId = Math.max(Number.parseInt(usePage().query.id ?? '', 10) || 0, 0)
  const chapter = ref<WorldChapter | null>(null)
  const cast = shallowRef<ChapterCharacter[]>([])
  const loading = ref(false)
  /** Why it could not be loaded. */
  const failure = ref('')
  /** Asking again is in vain. */
  const closed = ref(false)

  /** Its story is another author's. */
  const foreign = ref(false)
  const locked = computed(() => {
    const { is_locked, audit_status = '' } = chapter.value ?? {}
    return Number(is_locked) === 1 || ['pending', 'approved'].includes(audit_status)
  })

  /** The record may stand in `data`, or be the reply itself. */
  async function ask(): Promise<WorldChapter> {
    const reply: ApiReply = await api.getWorldChapterDetail({ chapter_id: currentChapterId })
    const { code, success, msg, message, data, ...fields } = recordOrEmpty(reply)
    const record = nonEmptyRecord(parseRecord(data) ?? fields)
    if (isRefused({ code, success }) || !record)
      throw { code, msg: replyText({ msg, message }, '加载章节失败') }
    return record
  }

  async function loadChapter() {
    loading.value = true
    failure.value = ''
    closed.value = false
    try {
      const record = await ask()
      cast.value = listOrEmpty(record.appearing_characters)
      onLoaded(record)
      chapter.value = record
      // Others read only what is locked.
      if (locked.value) foreign.value = await isForeign(record)
    } catch (error: any) {
      const { reason, isFinal } = describeLoadFailure(error)
      failure.value = reason || '加载章节失败，请稍后重试'
      closed.value = isFinal
    } finally {
      loading.value = false
    }
  }

  /** Whoever hands in its comic hands in the chapter, too. */
  async function checkLock() {
    const { is_locked, audit_status } = await ask().catch(() => chapter.value!)
    Object.assign(chapter.value!, { is_locked, audit_status })
  }

  const findStory = async ({ story_id }: WorldChapter) => {
    const reply = story_id ? await api.getStoryDetail({ story_id }).catch(() => null) : null
    return replyData(reply)
  }

  async function isForeign(record: WorldChapter) {
    const { is_creator = true } = await findStory(record)
    return !Number(is_creator)
  }

  /** Whose story it is, where the chapter itself names nobody. */
  async function loadCast() {
    if (cast.value.length || !chapter.value) return
    const { main_characters, supporting_characters } = await findStory(chapter.value)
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

  /** Of a change whose answer was lost: whether the service has made it. */
  async function holds(change: Partial<WorldChapter>) {
    const record = await ask().catch(() => undefined)
    return Object.entries(change).every(([name, value]) => record?.[name as keyof WorldChapter] === value)
  }

  /** The same of its deletion. */
  const isGone = () =>
    ask().then(
      () => false,
      (failure) => Number(failure?.code) === unknown,
    )

  return {
    currentChapterId,
    chapter,
    cast,
    loading,
    failure,
    closed,
    foreign,
    locked,
    loadChapter,
    checkLock,
    loadCast,
    holds,
    isGone,
  }
}
