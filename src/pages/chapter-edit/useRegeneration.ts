import { isSameId } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import type { ChapterForm } from './useChapterForm'

const longestAdvice = 12_000

/** Sends the author to the workbench for a whole new text, and takes over what is saved there. */
export function useRegeneration(chapterId: string, { content, stored, takeSaved }: ChapterForm) {
  return async function regenerate(wish: string) {
    const advice = wish.trim()
    if (!advice || [...advice].length > longestAdvice) return showToast('请选择不超过 12000 字的审查建议')
    let before = content.value
    try {
      const query = { id: chapterId, assistantFrom: 'editor' }
      const workbench = await navigateTo('/pages/chapter-read/chapter-read', query)
      workbench.on('assistantRegenerated', (saved) => {
        const isForThisText = isSameId(saved.id, chapterId) && content.value === before
        if (!isForThisText || typeof saved.content !== 'string') return
        takeSaved(saved.content)
        before = content.value
      })
      // Kept there, where the new text will take its place.
      if (before !== stored.value.content) workbench.emit('unsavedText', before)
      workbench.emit('assistantRegenerate', advice)
    } catch {
      showToast('暂时无法打开章节生成设置，请重试')
    }
  }
}
