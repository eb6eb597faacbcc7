import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import { api } from '@/api'
import { isSuccess, nonEmptyRecord } from '@/api/replies'
import { withLineFeeds } from '@/components/prose-field/line-feeds'
import { useNewestRequest } from '@/composables/useNewestRequest'

export interface ChapterFields {
  chapter_num: string
  chapter_title: string
  content: string
}
const emptyFields = (): ChapterFields => ({ chapter_num: '', chapter_title: '', content: '' })

/** What `others` have differently. */
const differing = (fields: Partial<ChapterFields>, others: ChapterFields): Partial<ChapterFields> =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, text]) => text !== others[name as keyof ChapterFields]),
  )
const isFilled = (changes: object) => Object.keys(changes).length > 0

/** A chapter as it stands in the form, and as the service has it. */
export function useChapterForm(chapterId: string) {
  const fields = reactive(emptyFields())
  const content = toRef(fields, 'content')
  const stored = shallowRef(emptyFields())
  /** By its author, and not saved. */
  const changed = computed(() => differing(fields, stored.value))
  const isChanged = computed(() => isFilled(changed.value))
  /** Before that there is nothing to edit or to save. */
  const loaded = ref(!chapterId)
  const failed = ref(false)
  /** Changes with every text that takes the place of another: each gets a field made for its length. */
  const edition = ref(0)
  const newest = useNewestRequest()

  function put(next: Partial<ChapterFields>) {
    if (next.content !== undefined && next.content !== content.value) edition.value++
    Object.assign(fields, next)
  }

  /** Fields that their author has left alone show what is stored. */
  function putStored(next: ChapterFields) {
    const typed = changed.value
    stored.value = next
    put({ ...next, ...typed })
  }

  /** Also for news of it. */
  async function load() {
    failed.value = false
    const reply = await newest(api.getChapterDetail({ id: chapterId }).catch(() => null))
    if (reply === undefined) return
    const chapter = isSuccess(reply) ? nonEmptyRecord(reply?.data) : undefined
    if (!chapter) return void (failed.value = !loaded.value)
    const { chapter_num, chapter_title, content } = chapter
    putStored({
      chapter_num: String(chapter_num ?? ''),
      chapter_title: chapter_title ?? '',
      content: withLineFeeds(content ?? ''),
    })
    loaded.value = true
  }

  /** A text that was saved elsewhere. What a load under way brings may be older. */
  function takeSaved(text: string) {
    const saved = withLineFeeds(text)
    stored.value = { ...stored.value, content: saved }
    put({ content: saved })
    void load()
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
    takeSaved,
    changes: () => (isChanged.value ? { ...changed.value } : null),
    isNews: (found: Partial<ChapterFields>) => isFilled(differing(found, fields)),
    /** What the writing assistant has made of the text: it counts as typed. */
    write: (text: string) => void (content.value = withLineFeeds(text)),
  }
}

export type ChapterForm = ReturnType<typeof useChapterForm>
