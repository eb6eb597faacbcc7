import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { recordOrEmpty } from '@/api/replies'
import { saveInOrder } from '@/components/editor/save-in-order'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { showPageTip } from '../show-dismissible-alert'
import type { ChapterWorkspace } from '../workspace'

export function useSaving({ editor, storedChapter, wordCounter, intel }: ChapterWorkspace) {
  const { currentChapterId, chapter, locked } = storedChapter
  const isDialogOpen = ref(false)
  const saving = ref(false)
  const isWanted = useStillWanted()

  function openSaveDialog() {
    if (locked.value) return showPageTip('该章节正在审核中或已发布，禁止编辑')
    if (editor.isAiBusy.value) return showPageTip('正文还在生成，请稍候再保存')
    if (!editor.editorText.value && !chapter.value!.content_text) return showPageTip('没有可保存的内容')
    isDialogOpen.value = true
  }

  async function saveChapter() {
    const toSave = editor.dataToSave()
    if (saving.value || !toSave) return
    saving.value = true
    const intelligence = intel.readIntel(toSave.intel)
    const requestBody = { chapter_id: currentChapterId, content: toSave.text, intelligence }
    const request = saveInOrder(`world-chapter:${currentChapterId}`, () =>
      api.saveWorldChapterContent(requestBody),
    )
    const reply = await reportOutcome(request, {
      refusalText: '保存失败',
      noReplyText: '保存失败，请稍后重试',
      checkDone: () => storedChapter.checkSaved({ content_text: toSave.text }),
      showMessage: showAlert,
    })
    saving.value = false
    if (!reply) return editor.markSaveFailed(toSave, await outcomeOf(request))
    // `markSaved` clears the intel (what AI has found in the text) that it receives as `writingIntelAtSave`. This
    // page still shows the intel after a save, so pass null.
    editor.markSaved({ ...toSave, writingIntelAtSave: null })
    wordCounter.resetWordCountChange(toSave.text)
    intel.markSaved(toSave.intel)
    intel.wordCost.value = Number(recordOrEmpty(reply.data).word_cost) || intel.wordCost.value
    Object.assign(chapter.value!, { content_text: toSave.text, updated_at: Date.now() })
    isDialogOpen.value = false
    if (isWanted()) void showAlert('保存成功')
  }

  return { isDialogOpen, saving, openSaveDialog, saveChapter }
}
