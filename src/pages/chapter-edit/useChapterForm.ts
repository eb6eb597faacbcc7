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

const differentFields = (fields: Partial<ChapterFields>, others: ChapterFields): Partial<ChapterFields> =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, text]) => text !== others[name as keyof ChapterFields]),
  )
const isNotEmpty = (changes: object) => Object.keys(changes).length > 0

/** The form of a chapter, with the values that the user has typed and those that are stored on the service. */
export function useChapterForm(chapterId: string) {
  const fields = reactive(emptyFields())
  const content = toRef(fields, 'content')
  const storedFields = shallowRef(emptyFields())
  const changedFields = computed(() => differentFields(fields, storedFields.value))
  const isChanged = computed(() => isNotEmpty(changedFields.value))
  /** Whether the chapter has loaded. A new chapter can be edited at once. */
  const loaded = ref(!chapterId)
  const failed = ref(false)
  /**
   * Increases whenever the whole text is replaced. Used as the `key` of the text field, so that a new field is
   * created: long texts need another kind of field than short ones.
   */
  const replacementCount = ref(0)
  const ifNewest = useNewestRequest()

  function setFields(next: Partial<ChapterFields>) {
    if (next.content !== undefined && next.content !== content.value) replacementCount.value++
    Object.assign(fields, next)
  }

  /** Shows newly loaded values, except in fields that the user has changed. */
  function updateStoredFields(next: ChapterFields) {
    const typed = changedFields.value
    storedFields.value = next
    setFields({ ...next, ...typed })
  }

  /** Called whenever the page is shown, because the chapter may have been changed on another page. */
  async function load() {
    failed.value = false
    const reply = await ifNewest(api.getChapterDetail({ id: chapterId }).catch(() => null))
    if (reply === undefined) return
    const chapter = isSuccess(reply) ? nonEmptyRecord(reply?.data) : undefined
    if (!chapter) return void (failed.value = !loaded.value)
    const { chapter_num, chapter_title, content } = chapter
    updateStoredFields({
      chapter_num: String(chapter_num ?? ''),
      chapter_title: chapter_title ?? '',
      content: withLineFeeds(content ?? ''),
    })
    loaded.value = true
  }

  /**
   * Shows a text that was saved on another page, and loads the chapter again. If an earlier request is still running,
   * its reply may contain the old text. The new request makes sure that this reply is ignored.
   */
  function setSavedText(text: string) {
    const saved = withLineFeeds(text)
    storedFields.value = { ...storedFields.value, content: saved }
    setFields({ content: saved })
    void load()
  }

  return {
    fields,
    content,
    storedFields,
    isChanged,
    loaded,
    failed,
    replacementCount,
    load,
    setFields,
    setSavedText,
    getUnsavedFields: () => (isChanged.value ? { ...changedFields.value } : null),
    differsFromForm: (found: Partial<ChapterFields>) => isNotEmpty(differentFields(found, fields)),
    /** For changes by AI. They stay unsaved until the user saves the chapter, as if the user had typed them. */
    typeText: (text: string) => void (content.value = withLineFeeds(text)),
  }
}

export type ChapterForm = ReturnType<typeof useChapterForm>
