import { computed, ref, type Ref } from 'vue'
import { api } from '@/api'
import { isClosed, isUnanswered, outcomeOf } from '@/api/answers'
import type { NovelChapter } from '@/api/records/novel'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { isSameTitle } from '@/composables/send-once'
import { showModal, showToast } from '@/platform/dialogs'
import type { Chapter } from '../useChapter'

const positive = (value: unknown) => Math.max(Number.parseInt(String(value), 10) || 0, 0)

/** What stands around the text: the chapter's title, its outline and target length, and the chapter itself. */
export function useChapterFacts({ chapter, chapterOutline }: Chapter, saving: Ref<boolean>) {
  const editing = ref<'title' | 'outline' | 'removal'>()
  /** Its author may have gone on to something else. */
  const close = (edited: 'title' | 'removal') =>
    void (editing.value === edited && (editing.value = undefined))
  const targetWords = computed(
    () => positive(chapter.value?.max_words) || positive(chapter.value?.target_words) || 2500,
  )

  /** True once the service agrees; otherwise `refuse` says why. */
  async function send(
    call: () => Promise<ApiReply>,
    fallback: string,
    refuse: (text: string) => void = showToast,
  ): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    const reply = await call().catch(() => undefined)
    saving.value = false
    if (!accepted(reply)) refuse(replyText(reply, fallback))
    return accepted(reply)
  }

  async function knows(facts: Partial<NovelChapter>) {
    const { data } = await api.getChapter(chapter.value!.id)
    const fields = Object.keys(facts) as (keyof NovelChapter)[]
    return fields.every((field) => isSameTitle(`${data?.[field]}`, `${facts[field]}`))
  }

  /** Without an answer the service may have taken them all the same. */
  const change = (request: Promise<ApiReply>, facts: Partial<NovelChapter>): Promise<ApiReply> =>
    request.catch(async (failure) =>
      isUnanswered(failure) && (await knows(facts)) ? { code: 200 } : failure.response?.data,
    )

  async function saveTitle(title: string) {
    if (!title.trim()) return showToast('章节标题不能为空')
    const { id } = chapter.value!
    const facts = { chapter_title: title }
    const call = () => change(api.updateChapterTitle({ chapter_id: id, ...facts }), facts)
    if (!(await send(call, '保存失败'))) return
    close('title')
    chapter.value!.chapter_title = title
    showToast({ title: '保存成功', icon: 'success' })
  }

  const alertRefusal = (text: string) =>
    void showModal({ title: '更新失败', content: text, showCancel: false, confirmText: '知道了' })

  /** True once it is stored. */
  async function saveOutline(text: string, words: number): Promise<boolean> {
    if (!text.trim()) {
      showToast('章节大纲不能为空')
      return false
    }
    const { id, chapter_title } = chapter.value!
    const facts = { chapter_id: id, chapter_title, chapter_outline: text, max_words: words }
    const call = () => change(api.updateOutline(facts), { chapter_outline: text, max_words: words })
    if (!(await send(call, '更新失败，请稍后重试', alertRefusal))) return false
    chapterOutline.value = text
    chapter.value!.target_words = chapter.value!.max_words = words
    showToast({ title: '章节信息更新成功！', icon: 'success' })
    return true
  }

  /** Without an answer it may be gone all the same. */
  async function deleteChapter(id: Id): Promise<ApiReply> {
    try {
      return await api.deleteChapter(id)
    } catch (failure: any) {
      const found = isUnanswered(failure) && (await outcomeOf(api.getChapter(id)))
      if (found && isClosed(found)) return { code: 200 }
      throw failure
    }
  }

  async function remove(): Promise<boolean> {
    const isGone = await send(() => deleteChapter(chapter.value!.id), '删除失败')
    if (!isGone) return false
    close('removal')
    showToast({ title: '删除成功', icon: 'success' })
    return true
  }

  return { editing, targetWords, saveTitle, saveOutline, remove }
}
