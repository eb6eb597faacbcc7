import { ref } from 'vue'
import { createAddEntry } from '@/components/libraries/add-entry'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { reportOutcome } from '@/shell/report-outcome'
import { readScene } from '../records/sections'
import type { AnalysisRecords } from '../records/useAnalysisRecords'

/** Saves the writing style of an analysed scene to the user's private library. */
export function useStyleSaving({ shownRecord, resultOpen }: AnalysisRecords) {
  const saving = ref(false)
  const isSavedDialogOpen = ref(false)
  const addEntry = createAddEntry()

  async function saveStyleToLibrary() {
    const { style: name, libraryAdvice: content } = readScene(shownRecord.value?.result)
    if (!name || !content) return showToast('写作风格或私有库配置建议为空，无法保存')
    if (saving.value) return
    saving.value = true
    const texts = { refusalText: '保存失败', noReplyText: '保存失败，请重试' }
    const isSaved = await reportOutcome(addEntry({ name, content, type: 'style' }), texts)
    saving.value = false
    if (isSaved) isSavedDialogOpen.value = true
  }

  function visitLibrary() {
    isSavedDialogOpen.value = false
    resultOpen.value = false
    void navigateTo('/pages/private-library/private-library', { tab: 'styles' })
  }

  return { saving, isSavedDialogOpen, saveStyleToLibrary, visitLibrary }
}

export type StyleSaving = ReturnType<typeof useStyleSaving>
