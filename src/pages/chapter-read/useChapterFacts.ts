import { computed, ref } from 'vue'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showModal, showToast } from '@/platform/dialogs'
import type { Chapter } from './useChapter'
import type { Saving } from './useSaving'

const positive = (value: unknown) => Math.max(Number.parseInt(String(value), 10) || 0, 0)

/** What stands around the text: the chapter's title, its outline and target length, and the chapter itself. */
export function useChapterFacts({ chapter, outline }: Chapter, { busy }: Saving) {
  const editing = ref<'title' | 'outline'>()
  const targetWords = computed(
    () => positive(chapter.value?.max_words) || positive(chapter.value?.target_words) || 2500,
  )

  async function send(call: () => Promise<ApiReply>, fallback: string): Promise<string | undefined> {
    if (busy.value) return
    busy.value = true
    try {
      const reply = await call()
      if (!accepted(reply)) return replyText(reply, fallback)
      editing.value = undefined
    } catch (error: any) {
      return replyText(error?.response?.data, fallback)
    } finally {
      busy.value = false
    }
  }

  async function saveTitle(title: string) {
    if (!title.trim()) return showToast('章节标题不能为空')
    const refusal = await send(
      () => api.updateChapterTitle({ chapter_id: chapter.value!.id, chapter_title: title }),
      '保存失败',
    )
    if (refusal) return showToast(refusal)
    chapter.value!.chapter_title = title
    showToast({ title: '保存成功', icon: 'success' })
  }

  async function saveOutline(text: string, words: number) {
    if (!text.trim()) return showToast('章节大纲不能为空')
    const { id, chapter_title } = chapter.value!
    const refusal = await send(
      () => api.updateOutline({ chapter_id: id, chapter_title, chapter_outline: text, max_words: words }),
      '更新失败，请稍后重试',
    )
    if (refusal)
      return void showModal({ title: '更新失败', content: refusal, showCancel: false, confirmText: '知道了' })
    outline.value = text
    chapter.value!.target_words = chapter.value!.max_words = words
    showToast({ title: '章节信息更新成功！', icon: 'success' })
  }

  /** True once the chapter is gone. */
  async function remove(): Promise<boolean> {
    const { confirm } = await showModal({
      title: '⚠️ 警告：删除操作不可逆',
      content: [
        '若该章节已保存，删除后并不会删除最新进展',
        '需要自行删除剧情线索事件和角色最新记忆',
        '删除后将无法找回，确定要删除本章节吗？',
      ].join('\n'),
      confirmText: '确认删除',
    })
    if (!confirm) return false
    try {
      const reply = await api.deleteChapter(chapter.value!.id)
      if (accepted(reply)) {
        showToast({ title: '删除成功', icon: 'success' })
        return true
      }
      showToast(replyText(reply, '删除失败'))
    } catch {
      showToast('删除失败')
    }
    return false
  }

  return { editing, targetWords, saveTitle, saveOutline, remove }
}
