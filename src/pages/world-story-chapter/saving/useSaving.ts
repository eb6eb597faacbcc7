import { ref } from 'vue'
import { api } from '@/api'
import { recordOrEmpty } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { showPageTip } from '../show-page-tip'
import type { ChapterWorkspace } from '../workspace'

export function useSaving({ text, stored, words, intel }: ChapterWorkspace) {
  const { currentChapterId, chapter, locked } = stored
  const asking = ref(false)
  const saving = ref(false)
  const isWanted = useStillWanted()

  function openSaveDialog() {
    if (locked.value) return showPageTip('该章节正在审核中或已发布，禁止编辑')
    if (text.generating.value) return showPageTip('正文还在生成，请稍候再保存')
    if (!text.editorText.value && !chapter.value!.content_text) return showPageTip('没有可保存的内容')
    asking.value = true
  }

  async function saveChapter() {
    const taken = text.textToSave()
    if (saving.value || !taken) return
    saving.value = true
    const intelligence = intel.readIntel(taken.intel)
    const sent = { chapter_id: currentChapterId, content: taken.text, intelligence }
    const reply = await reportOutcome(api.saveWorldChapterContent(sent), {
      refusalText: '保存失败',
      noReplyText: '保存失败，请稍后重试',
      checkDone: () => stored.holds({ content_text: taken.text }),
      showMessage: showAlert,
    })
    saving.value = false
    if (!reply) return
    // What was typed meanwhile is not saved, and the intelligence stays with the text.
    text.markSaved({ ...taken, settles: null })
    words.noteText(taken.text)
    intel.settle(taken.intel)
    intel.wordCost.value = Number(recordOrEmpty(reply.data).word_cost) || intel.wordCost.value
    Object.assign(chapter.value!, { content_text: taken.text, updated_at: Date.now() })
    asking.value = false
    if (isWanted()) void showAlert('保存成功')
  }

  return { asking, saving, openSaveDialog, saveChapter }
}
