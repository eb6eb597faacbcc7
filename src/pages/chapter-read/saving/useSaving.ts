import { until } from '@vueuse/core'
import { ref } from 'vue'
import { api } from '@/api'
import { isNotRefused, isOutcomeUnknown, outcomeOf, refusalReason } from '@/api/outcomes'
import type { IntelParts } from '@/api/records/chapter-intel'
import type { Id } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { saveInOrder } from '@/components/editor/save-in-order'
import { countWords } from '@/components/editor/useEditorText'
import { useStillWanted } from '@/composables/useStillWanted'
import { showModal, showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { ChapterState } from '../useChapter'
import type { ChapterText } from '../useChapterText'

interface SavingOptions {
  /**
   * Asks the user for a volume. Resolves with null if the user chooses none, and with undefined if the user cancels.
   */
  pickVolume: () => Promise<Id | null | undefined>
  onSaved: (text: string) => void
  leavePage: () => void
}

/**
 * Saves the text of the chapter together with what AI has found in the text, such as new characters and events. The
 * page uses `saving` for its other changes as well, so that two saves never run at the same time.
 */
export function useSaving(
  { chapter, volumes }: ChapterState,
  chapterText: ChapterText,
  options: SavingOptions,
) {
  const saving = ref(false)
  let isTextSaving = false
  const isWanted = useStillWanted()
  /**
   * Whether the page closes after the next successful save. Set to false if the user cancels, or if the save cannot
   * begin.
   */
  let leaveAfterSave = false
  /**
   * The last save whose reply was lost. The service may have saved its `text` and its `intel` (what AI has found in
   * the text, such as new characters).
   */
  let unansweredSave: { intel: IntelParts | null; text: string } | undefined
  /**
   * The texts of saves whose replies were lost since the last successful save, and the texts before them. The service
   * may have any of them.
   */
  const possiblyStoredTexts = new Set<string>()

  /**
   * Whether the service has carried out the save whose reply was lost. If so, `intel` must not be sent again, because
   * the service would add the same characters and events to the novel twice.
   */
  async function isAlreadySaved(intel: IntelParts | null): Promise<boolean> {
    if (!intel || intel !== unansweredSave?.intel) return false
    const reply = await api.getChapter(chapter.value!.id).catch(() => null)
    return isSuccess(reply) && reply?.data?.content === unansweredSave.text
  }

  /**
   * Asks the user to confirm, and saves the text together with `intel`: the characters and plot that AI has found in
   * it after a tap on 同步进展. Without `intel`, the save contains what AI has found while it was writing the text.
   */
  async function openSaveConfirm(intel?: IntelParts | null) {
    if (!chapter.value) return void (leaveAfterSave = false)
    // If another save is already running, no second one begins. If the user wants to leave, the page closes when the
    // running save has succeeded.
    if (saving.value) return
    if (!chapterText.dataToSave()) return refuseSave()
    const { confirm } = await showModal({
      title: '保存提示',
      content: '保存本章正文，并同步本次确认的章节情报。确定保存吗？',
      closesOnOutsideTap: true,
    })
    if (!confirm) return void (leaveAfterSave = false)
    if (saving.value) return
    saving.value = isTextSaving = true
    // A user who has left in the meantime is not asked for a volume.
    const volumeId = (await volumes.mayHaveVolumes()) && isWanted() ? await options.pickVolume() : null
    if (volumeId === undefined) leaveAfterSave = false
    else await saveChapter(volumeId, intel)
    saving.value = isTextSaving = false
  }

  async function saveChapter(volumeId: Id | null, intel?: IntelParts | null) {
    const toSave = chapterText.dataToSave(intel)
    if (!toSave) return refuseSave()
    const { id } = chapter.value!
    const intelToSend = (await isAlreadySaved(toSave.intel)) ? null : toSave.intel
    const [content, word_count] = [toSave.text, countWords(toSave.text)]
    const request = saveInOrder(`chapter:${id}`, () =>
      api.saveChapterTextInBackground({ chapter_id: id, content, word_count, ...intelToSend }),
    )
    const reply = await outcomeOf(request)
    if (isSuccess(reply)) {
      possiblyStoredTexts.clear()
      chapterText.markSaved(toSave)
      const isInVolume = volumeId === null || (await addToVolume(id, volumeId))
      options.onSaved(toSave.text)
      if (isInVolume) showToast({ title: '保存成功', icon: 'success' })
      else showToast('正文已保存，但添加到分卷失败')
    } else {
      if (isOutcomeUnknown(reply)) {
        possiblyStoredTexts.add(chapterText.savedText.value)
        // If the service may already have had this text, finding it there later does not prove that `intel` was saved.
        if (!possiblyStoredTexts.has(toSave.text)) unansweredSave = toSave
        possiblyStoredTexts.add(toSave.text)
        chapterText.markSaveFailed(toSave, reply)
      }
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (hasLoginToken()) showToast(refusalReason(reply, '保存失败'))
    }
    if (isSuccess(reply) && leaveAfterSave && !chapterText.hasUnsavedChanges.value) options.leavePage()
  }

  const addToVolume = async (chapter_id: Id, volume_id: Id) =>
    isNotRefused(await outcomeOf(api.addChapterToVolumeInBackground({ chapter_id, volume_id })))

  function refuseSave() {
    leaveAfterSave = false
    showToast('正文还在生成，请稍候再保存')
  }

  async function saveAndLeave(intel?: IntelParts) {
    leaveAfterSave = true
    // If only the title or the outline is being saved, wait for that, and then save the text.
    if (!isTextSaving) await until(saving).toBe(false)
    if (isWanted()) await openSaveConfirm(intel)
  }

  return { saving, openSaveConfirm, saveAndLeave }
}
