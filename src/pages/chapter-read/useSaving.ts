import { ref } from 'vue'
import { API_BASE, api } from '@/api'
import type { IntelParts } from '@/api/records/chapter-intel'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showModal, showToast } from '@/platform/dialogs'
import type { Chapter } from './useChapter'
import { countWords, type ChapterText } from './useChapterText'

interface SavingOptions {
  /** Asks for a volume; undefined when the author changed their mind, null for none. */
  pickVolume: () => Promise<Id | null | undefined>
  onSaved: (text: string) => void
}

const tooEarly = '正文还在生成，请稍候再保存'

/** Without the indicator that stops touches: the author goes on typing. A refusal and a failure read alike. */
const send = (address: string, body: object): Promise<ApiReply | undefined> =>
  api.post(`${API_BASE}/${address}`, body, { showLoading: false }).catch((error) => error?.response?.data)

/** Saves text and findings. `busy` is one flag for every save of the page, so that none overtakes another. */
export function useSaving({ chapter, volumes }: Chapter, text: ChapterText, options: SavingOptions) {
  const busy = ref(false)

  /** True when the service has the text, wherever the chapter was to go. */
  async function store(volume: Id | null, intel?: IntelParts | null): Promise<boolean> {
    const taken = text.takeForSave(intel)
    if (!taken) {
      showToast(tooEarly)
      return false
    }
    const { id } = chapter.value!
    const reply = await send('chapter.php?action=save_content', {
      chapter_id: id,
      content: taken.text,
      word_count: countWords(taken.text),
      ...taken.intel,
    })
    if (!accepted(reply)) {
      showToast(replyText(reply, '保存失败'))
      return false
    }
    text.markSaved(taken)
    const isPlaced =
      volume === null ||
      accepted(await send('volumes.php?action=add_chapter', { chapter_id: id, volume_id: volume }))
    options.onSaved(taken.text)
    if (isPlaced) showToast({ title: '保存成功', icon: 'success' })
    else showToast('正文已保存，但添加到分卷失败')
    return true
  }

  /** Asks first. `intel` are findings to send in place of those that wait with the text. */
  async function confirmSave(intel?: IntelParts | null): Promise<'saved' | 'failed' | 'cancelled'> {
    if (!chapter.value || busy.value) return 'failed'
    if (!text.takeForSave()) {
      showToast(tooEarly)
      return 'failed'
    }
    const { confirm } = await showModal({
      title: '保存提示',
      content: '保存本章正文，并同步本次确认的章节情报。确定保存吗？',
      closesBeside: true,
    })
    const volume = confirm && volumes.value.length ? await options.pickVolume() : null
    if (!confirm || volume === undefined) return 'cancelled'
    if (busy.value) return 'failed'
    busy.value = true
    try {
      return (await store(volume, intel)) ? 'saved' : 'failed'
    } finally {
      busy.value = false
    }
  }

  return { busy, confirmSave }
}

export type Saving = ReturnType<typeof useSaving>
