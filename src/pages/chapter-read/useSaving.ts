import { ref } from 'vue'
import { API_BASE, api } from '@/api'
import type { IntelParts } from '@/api/records/chapter-intel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showModal, showToast } from '@/platform/dialogs'
import type { Chapter } from './useChapter'
import { countWords, type ChapterText } from './useChapterText'

interface SavingOptions {
  /** Asks for a volume; undefined when the author changed their mind, null for none. */
  pickVolume: () => Promise<Id | null | undefined>
  onSaved: (text: string) => void
}

/** Saves text and findings. `busy` is one flag for every save of the page, so that none overtakes another. */
export function useSaving({ chapter, volumes }: Chapter, text: ChapterText, options: SavingOptions) {
  const busy = ref(false)

  async function putIntoVolume(volume: Id) {
    const reply = await api
      .addChapterToVolume({ chapter_id: chapter.value!.id, volume_id: volume })
      .catch(() => null)
    return accepted(reply)
  }

  /** True when the service has the text. The page stays usable meanwhile: its author may go on typing. */
  async function save(volume: Id | null, intel?: IntelParts | null): Promise<boolean> {
    if (busy.value || !chapter.value) return false
    const taken = text.takeForSave(intel)
    if (!taken) {
      showToast('正文还在生成，请稍候再保存')
      return false
    }
    busy.value = true
    try {
      const reply = await api.post(
        `${API_BASE}/chapter.php?action=save_content`,
        {
          chapter_id: chapter.value.id,
          content: taken.text,
          word_count: countWords(taken.text),
          ...taken.intel,
        },
        { showLoading: false },
      )
      if (!accepted(reply)) {
        showToast(replyText(reply, '保存失败'))
        return false
      }
      text.markSaved(taken)
      chapter.value.content = taken.text
      const placed = volume === null || (await putIntoVolume(volume))
      options.onSaved(taken.text)
      if (placed) showToast({ title: '保存成功', icon: 'success' })
      else showToast('正文已保存，但添加到分卷失败')
      return true
    } catch {
      showToast('保存失败')
      return false
    } finally {
      busy.value = false
    }
  }

  /** Asks first. `intel` are findings to send in place of those that wait with the text. */
  async function confirmSave(intel?: IntelParts | null): Promise<'saved' | 'failed' | 'cancelled'> {
    if (busy.value) return 'failed'
    const { confirm } = await showModal({
      title: '保存提示',
      content: '保存本章正文，并同步本次确认的章节情报。确定保存吗？',
    })
    if (!confirm) return 'cancelled'
    const volume = volumes.value.length ? await options.pickVolume() : null
    if (volume === undefined) return 'cancelled'
    return (await save(volume, intel)) ? 'saved' : 'failed'
  }

  return { busy, confirmSave }
}

export type Saving = ReturnType<typeof useSaving>
