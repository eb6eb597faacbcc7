import { until } from '@vueuse/core'
import { ref } from 'vue'
import { api } from '@/api'
import { isNotRefused, isOutcomeUnknown, outcomeOf, refusalReason } from '@/api/outcomes'
import type { IntelParts } from '@/api/records/chapter-intel'
import type { Id } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { countWords } from '@/components/editor/useEditorText'
import { useStillWanted } from '@/composables/useStillWanted'
import { showModal, showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'

interface SavingOptions {
  /** Asks for a volume; undefined when the author changed their mind, null for none. */
  pickVolume: () => Promise<Id | null | undefined>
  onSaved: (text: string) => void
  leavePage: () => void
}

/** Saves text and findings. `saving` is one flag for every save of the page, so that none overtakes another. */
export function useSaving({ chapter, volumes }: Chapter, text: ChapterText, options: SavingOptions) {
  const saving = ref(false)
  let isTextSaving = false
  const isWanted = useStillWanted()
  /** Until a save has brought everything home, or could not begin. */
  let leaveAfterSave = false
  /** Findings whose save was not answered, and the new text that went with them. */
  let unanswered: { intel: IntelParts | null; text: string } | undefined

  /** The novel would take the same findings once more. */
  async function areApplied(intel: IntelParts | null): Promise<boolean> {
    if (!intel || intel !== unanswered?.intel) return false
    const reply = await api.getChapter(chapter.value!.id).catch(() => null)
    return isSuccess(reply) && reply?.data?.content === unanswered.text
  }

  /** Asks first. `intel` are findings to send in place of those that wait with the text. */
  async function openSaveConfirm(intel?: IntelParts | null) {
    if (!chapter.value) return void (leaveAfterSave = false)
    // Whoever wants to leave after a save may mean this one.
    if (saving.value) return
    if (!text.textToSave()) return refuse()
    const { confirm } = await showModal({
      title: '保存提示',
      content: '保存本章正文，并同步本次确认的章节情报。确定保存吗？',
      closesOnOutsideTap: true,
    })
    if (!confirm) return void (leaveAfterSave = false)
    if (saving.value) return
    saving.value = isTextSaving = true
    // Whoever has left meanwhile is asked for no volume.
    const volume = (await volumes.mayBeSome()) && isWanted() ? await options.pickVolume() : null
    if (volume === undefined) leaveAfterSave = false
    else await saveChapter(volume, intel)
    saving.value = isTextSaving = false
  }

  async function saveChapter(volume: Id | null, intel?: IntelParts | null) {
    const taken = text.textToSave(intel)
    if (!taken) return refuse()
    const { id } = chapter.value!
    const found = (await areApplied(taken.intel)) ? null : taken.intel
    const [content, word_count] = [taken.text, countWords(taken.text)]
    const request = api.saveContentInBackground({ chapter_id: id, content, word_count, ...found })
    const reply = await outcomeOf(request)
    if (isSuccess(reply)) {
      text.markSaved(taken)
      const isPlaced = volume === null || (await place(id, volume))
      options.onSaved(taken.text)
      if (isPlaced) showToast({ title: '保存成功', icon: 'success' })
      else showToast('正文已保存，但添加到分卷失败')
    } else {
      if (isOutcomeUnknown(reply) && taken.text !== text.savedText.value) unanswered = taken
      // That a login has ended is said by the login page.
      if (hasLoginToken()) showToast(refusalReason(reply, '保存失败'))
    }
    if (isSuccess(reply) && leaveAfterSave && !text.hasUnsavedChanges.value) options.leavePage()
  }

  const place = async (chapter_id: Id, volume_id: Id) =>
    isNotRefused(await outcomeOf(api.addChapterToVolumeInBackground({ chapter_id, volume_id })))

  function refuse() {
    leaveAfterSave = false
    showToast('正文还在生成，请稍候再保存')
  }

  async function saveAndLeave(intel?: IntelParts) {
    leaveAfterSave = true
    // Title and outline are saved under the same flag.
    if (!isTextSaving) await until(saving).toBe(false)
    if (isWanted()) await openSaveConfirm(intel)
  }

  return { saving, openSaveConfirm, saveAndLeave }
}
