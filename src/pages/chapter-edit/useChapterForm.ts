import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import { api } from '@/api'
import { accepted } from '@/api/replies'
import { withLineFeeds } from '@/components/prose-field/line-feeds'

export interface ChapterFields {
  chapter_num: string
  chapter_title: string
  content: string
}
const emptyFields = (): ChapterFields => ({ chapter_num: '', chapter_title: '', content: '' })

export const isSameChapter = (one: ChapterFields, other: ChapterFields) =>
  one.content === other.content &&
  one.chapter_title === other.chapter_title &&
  one.chapter_num === other.chapter_num

/** A chapter as it stands in the form, and as the service has it. */
export function useChapterForm(chapterId: string) {
  const fields = reactive(emptyFields())
  const content = toRef(fields, 'content')
  const stored = shallowRef(emptyFields())
  const isChanged = computed(() => !isSameChapter(fields, stored.value))
  /** Before that there is nothing to edit or to save. */
  const loaded = ref(!chapterId)
  const failed = ref(false)
  /** Changes with every text that takes the place of another: each gets a field made for its length. */
  const edition = ref(0)

  function put(next: Partial<ChapterFields>) {
    Object.assign(fields, next)
    edition.value++
  }

  function putStored(next: ChapterFields) {
    if (isSameChapter(next, stored.value)) return
    stored.value = next
    put(next)
  }

  /** Also for news of it: what was typed here stays. */
  async function load() {
    failed.value = false
    const reply = await api.getChapterDetail({ id: chapterId }).catch(() => null)
    const chapter = accepted(reply) ? reply?.data : undefined
    if (!chapter) return void (failed.value = !loaded.value)
    const { chapter_num, chapter_title, content } = chapter
    if (!isChanged.value)
      putStored({
        chapter_num: String(chapter_num ?? ''),
        chapter_title: chapter_title ?? '',
        content: withLineFeeds(content ?? ''),
      })
    loaded.value = true
  }

  return {
    fields,
    content,
    stored,
    isChanged,
    loaded,
    failed,
    edition,
    load,
    put,
    /** A text that was saved elsewhere. */
    takeSaved: (text: string) => {
      const saved = withLineFeeds(text)
      stored.value = { ...stored.value, content: saved }
      put({ content: saved })
    },
    /** What the writing assistant has made of the text: it counts as typed. */
    write: (text: string) => void (content.value = withLineFeeds(text)),
  }
}

export type ChapterForm = ReturnType<typeof useChapterForm>
