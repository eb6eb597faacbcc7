import { ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import { isSuccess } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import { useStillWanted } from '@/composables/useStillWanted'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { ChapterState } from '../useChapter'
import type { ChapterText } from '../useChapterText'
import { parseIntel, hasIntelData, pickIntel, parseStoredIntel, type ParsedIntel } from './parse-intel'

/**
 * The 情报 window, which shows what AI has found in the chapter: characters, foreshadowing and plot lines. It opens
 * after AI has written or analysed the text, and when the user taps 情报. The result of an analysis is saved with the
 * window's own button, or if the user chooses to save when leaving the page.
 */
export function useIntel({ chapter }: ChapterState, chapterText: ChapterText) {
  const { replacementCount, pendingIntel, syncedIntel, hasUnsavedSync } = chapterText
  const shownIntel = shallowRef<ParsedIntel>(parseIntel(null))
  const intelVisible = ref(false)
  /**
   * True if the user has opened the 情报 window (what AI has found in the chapter) by tapping 情报. This costs nothing,
   * so the window shows no charged credits.
   */
  const intelViewOnly = ref(false)
  const consumedWords = ref(0)
  const isWanted = useStillWanted()

  watch(syncedIntel, (found) => found && (shownIntel.value = parseIntel(found)))
  /** Updates the 情报 window when the whole text in the editor is replaced. */
  watch(replacementCount, () => {
    const unsavedIntel = syncedIntel.value ?? pendingIntel.value
    const found = parseIntel(unsavedIntel)
    if (!unsavedIntel || hasIntelData(found)) shownIntel.value = found
  })

  function showIntelFromWriting(event: StreamEvent, credits: number) {
    shownIntel.value = parseIntel(event)
    consumedWords.value = credits
    intelViewOnly.value = false
    intelVisible.value = true
  }

  function showIntelFromSync(event: StreamEvent, credits: number) {
    showIntelFromWriting(event, credits)
    syncedIntel.value = pickIntel(event)
  }

  const replaceShownIntel = (found: ParsedIntel) => void (shownIntel.value = found)

  async function loadStoredIntel(): Promise<boolean> {
    if (!chapter.value?.id) {
      showToast('暂无章节情报')
      return false
    }
    showLoading('加载中...')
    const reply = await outcomeOf(api.getChapter(chapter.value.id))
    hideLoading()
    const stored = isSuccess(reply) && reply.data ? parseStoredIntel(reply.data) : undefined
    if (stored) {
      syncedIntel.value = null
      replaceShownIntel(stored)
    } else if (isWanted() && hasLoginToken())
      showToast(stored === null ? '暂无章节情报' : describeLoadFailure(reply).reason || '加载失败')
    return Boolean(stored)
  }

  async function showChapterIntel() {
    intelViewOnly.value = true
    if (hasIntelData(shownIntel.value) || (await loadStoredIntel())) intelVisible.value = true
  }

  const hide = () => void (intelVisible.value = false)

  function close() {
    hide()
    if (hasUnsavedSync.value) showToast('本次同步的情报尚未保存，可点“情报”再次打开')
  }

  return {
    shownIntel,
    intelVisible,
    intelViewOnly,
    consumedWords,
    syncedIntel,
    showIntelFromWriting,
    showIntelFromSync,
    replaceShownIntel,
    showChapterIntel,
    hide,
    close,
  }
}
