import { computed, ref } from 'vue'
import { api } from '@/api'
import { saveInOrder } from '@/components/editor/save-in-order'
import { showToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { containsSensitiveText } from '@/shell/text-checks'
import type { ChapterFields } from './useChapterForm'
import { useChapterCreation } from './useChapterCreation'
import type { ChapterDraft } from './useDraft'

function problemIn({ chapter_num, chapter_title, content }: ChapterFields) {
  if (!chapter_num) return '请输入章节序号'
  if (!chapter_title.trim()) return '请输入章节标题'
  if (containsSensitiveText(chapter_title)) return '章节标题包含敏感词汇，请重新输入'
  return containsSensitiveText(content) ? '章节内容包含敏感词汇，请重新输入' : ''
}

interface ChapterIds {
  novelId?: string
  /** Empty if the chapter is new. */
  chapterId: string
}

/** Saves the chapter. After a success the form stays disabled until the page closes. */
export function useSaving(
  { novelId, chapterId }: ChapterIds,
  fields: ChapterFields,
  draft: ChapterDraft,
  onSaved: () => void,
) {
  const saving = ref(false)
  const saved = ref(false)
  /** Disables the form during a save and after it, because nothing that the user types then would be saved. */
  const locked = computed(() => saving.value || saved.value)
  const { loadExistingChapters, create } = useChapterCreation(novelId, draft.pendingCreation)
  if (!chapterId) void loadExistingChapters()

  async function save() {
    if (locked.value) return
    const problem = problemIn(fields)
    if (problem) return showToast(problem)
    saving.value = true
    const sentFields = { ...fields }
    const request = chapterId
      ? saveInOrder(`chapter:${chapterId}`, () => api.updateChapter({ id: chapterId, ...sentFields }))
      : create(sentFields)
    const noReplyText = '保存失败'
    saved.value = Boolean(
      await reportOutcome(request, { successText: '保存成功', refusalText: noReplyText, noReplyText }),
    )
    saving.value = false
    if (!saved.value) return
    draft.discard()
    onSaved()
  }

  return { saving, locked, save }
}
