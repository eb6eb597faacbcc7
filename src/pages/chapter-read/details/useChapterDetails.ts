import { computed, ref, watch, type Ref } from 'vue'
import { api } from '@/api'
import { isForbiddenOrGone, outcomeOf } from '@/api/outcomes'
import type { NovelChapter } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSameTrimmed } from '@/composables/send-once'
import { showModal, showToast } from '@/platform/dialogs'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import type { ChapterState } from '../useChapter'

const positiveNumber = (value: unknown) => Math.max(Number.parseInt(String(value), 10) || 0, 0)

/** Changes the title, outline and target length of a chapter, or deletes the chapter. */
export function useChapterDetails(
  { chapter, chapterOutline, reloadDetails }: ChapterState,
  saving: Ref<boolean>,
) {
  const shownSheet = ref<'title' | 'outline' | 'removal'>()
  // The user may have changed the outline on another device while this page was open. The service saves it together with
  // the title and the target length.
  watch(shownSheet, (sheet) => sheet === 'outline' && reloadDetails().catch(() => {}))
  /** Called when a change was saved. Closes the sheet in which the user made it, but no other sheet opened since. */
  function close(edited: 'title' | 'removal') {
    if (shownSheet.value === edited) shownSheet.value = undefined
  }
  const targetWords = computed(
    () => positiveNumber(chapter.value?.max_words) || positiveNumber(chapter.value?.target_words) || 2500,
  )

  /**
   * Sends a change, and returns whether the service has accepted it. Does nothing while another change is being
   * saved.
   */
  async function send(call: () => Promise<ApiReply>, outcomeOptions: OutcomeOptions): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    const isDone = Boolean(
      await reportOutcome(call(), { noReplyText: outcomeOptions.refusalText, ...outcomeOptions }),
    )
    saving.value = false
    return isDone
  }

  const requestChapter = () => outcomeOf(api.getChapter(chapter.value!.id))
  async function isStored(changes: Partial<NovelChapter>) {
    const { data } = await requestChapter()
    const fields = Object.keys(changes) as (keyof NovelChapter)[]
    return fields.every((field) => isSameTrimmed(`${data?.[field]}`, `${changes[field]}`))
  }

  async function saveTitle(title: string) {
    if (!title.trim()) return showToast('章节标题不能为空')
    const { id } = chapter.value!
    const changes = { chapter_title: title }
    const call = () => api.updateChapterTitle({ chapter_id: id, ...changes })
    const checkDone = () => isStored(changes)
    if (!(await send(call, { successText: '保存成功', refusalText: '保存失败', checkDone }))) return
    close('title')
    chapter.value!.chapter_title = title
  }

  const alertRefusal = (text: string) =>
    void showModal({ title: '更新失败', content: text, showCancel: false, confirmText: '知道了' })

  async function saveOutline(outline: string, newLength: number): Promise<boolean> {
    if (!outline.trim()) {
      showToast('章节大纲不能为空')
      return false
    }
    const { id, chapter_title } = chapter.value!
    const changes = { chapter_outline: outline, max_words: newLength }
    const isSaved = await send(() => api.updateOutline({ chapter_id: id, chapter_title, ...changes }), {
      successText: '章节信息更新成功！',
      refusalText: '更新失败，请稍后重试',
      checkDone: () => isStored(changes),
      showMessage: alertRefusal,
    })
    if (!isSaved) return false
    chapterOutline.value = outline
    chapter.value!.target_words = chapter.value!.max_words = newLength
    return true
  }

  async function remove(): Promise<boolean> {
    const isGone = await send(() => api.deleteChapter(chapter.value!.id), {
      successText: '删除成功',
      refusalText: '删除失败',
      checkDone: async () => isForbiddenOrGone(await requestChapter()),
    })
    if (isGone) close('removal')
    return isGone
  }

  return { shownSheet, targetWords, saveTitle, saveOutline, remove }
}
