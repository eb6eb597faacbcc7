import { isSameId } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import type { ChapterForm } from './useChapterForm'

const maxAdviceLength = 12_000

/**
 * Opens the chapter page, where AI writes the chapter anew. AI follows the advice that the user has selected in the
 * writing assistant. When the new text is saved there, this form shows it.
 */
export function useRegeneration(chapterId: string, { content, storedFields, setSavedText }: ChapterForm) {
  return async function regenerate(selectedAdvice: string) {
    const advice = selectedAdvice.trim()
    if (!advice || [...advice].length > maxAdviceLength) return showToast('请选择不超过 12000 字的审查建议')
    let textBefore = content.value
    try {
      const query = { id: chapterId, assistantFrom: 'editor' }
      const chapterPage = await navigateTo('/pages/chapter-read/chapter-read', query)
      chapterPage.on('assistantRegenerated', (saved) => {
        const isForThisText = isSameId(saved.id, chapterId) && content.value === textBefore
        if (!isForThisText || typeof saved.content !== 'string') return
        setSavedText(saved.content)
        textBefore = content.value
      })
      // On the chapter page, AI's new text replaces the old one. So send the unsaved text of this form to that page,
      // where the user can restore it later.
      if (textBefore !== storedFields.value.content) chapterPage.emit('unsavedText', textBefore)
      chapterPage.emit('assistantRegenerate', advice)
    } catch {
      showToast('暂时无法打开章节生成设置，请重试')
    }
  }
}
