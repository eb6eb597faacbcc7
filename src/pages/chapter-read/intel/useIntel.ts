import { ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import { isSuccess } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import { useStillWanted } from '@/composables/useStillWanted'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'
import { findingsOf, hasIntelData, pickIntel, storedFindings, type Findings } from './findings'

/**
 * The window with what the service found: after a run, after a sync, or looked up. What a sync found goes along with a
 * save from the window, which may be closed and opened, or on the way out.
 */
export function useIntel({ chapter }: Chapter, text: ChapterText) {
  const { edition, pendingIntel, syncedIntel, hasUnsavedIntel } = text
  const findings = shallowRef<Findings>(findingsOf(null))
  const intelVisible = ref(false)
  /** Looked up later, the price is no news. */
  const intelViewOnly = ref(false)
  const consumedWords = ref(0)
  const isWanted = useStillWanted()

  watch(syncedIntel, (found) => found && (findings.value = findingsOf(found)))
  /** A text that comes back brings its own findings, or none; a version of the service may come without a word of them. */
  watch(edition, () => {
    const waiting = syncedIntel.value ?? pendingIntel.value
    const found = findingsOf(waiting)
    if (!waiting || hasIntelData(found)) findings.value = found
  })

  function showFound(event: StreamEvent, words: number) {
    findings.value = findingsOf(event)
    consumedWords.value = words
    intelViewOnly.value = false
    intelVisible.value = true
  }

  function showSynced(event: StreamEvent, words: number) {
    showFound(event, words)
    syncedIntel.value = pickIntel(event)
  }

  /** The findings of a restored text take the place of those on screen. */
  const replace = (found: Findings) => void (findings.value = found)

  async function loadStoredIntel(): Promise<boolean> {
    if (!chapter.value?.id) {
      showToast('暂无章节情报')
      return false
    }
    showLoading('加载中...')
    const reply = await outcomeOf(api.getChapter(chapter.value.id))
    hideLoading()
    const stored = isSuccess(reply) && reply.data ? storedFindings(reply.data) : undefined
    if (stored) {
      syncedIntel.value = null
      replace(stored)
    } else if (isWanted() && hasLoginToken())
      showToast(stored === null ? '暂无章节情报' : describeLoadFailure(reply).reason || '加载失败')
    return Boolean(stored)
  }

  async function showChapterIntel() {
    intelViewOnly.value = true
    if (hasIntelData(findings.value) || (await loadStoredIntel())) intelVisible.value = true
  }

  const hide = () => void (intelVisible.value = false)

  function close() {
    hide()
    if (hasUnsavedIntel.value) showToast('本次同步的情报尚未保存，可点“情报”再次打开')
  }

  return {
    findings,
    intelVisible,
    intelViewOnly,
    consumedWords,
    syncedIntel,
    showFound,
    showSynced,
    replace,
    showChapterIntel,
    hide,
    close,
  }
}
