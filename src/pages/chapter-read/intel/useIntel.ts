import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { IntelParts } from '@/api/records/chapter-intel'
import { accepted } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { Chapter } from '../useChapter'
import { findingsOf, hasIntelData, pickIntel, storedFindings, type Findings } from './findings'

/** The window with what the service found: after a run, after a sync (which waits to be saved), or looked up. */
export function useIntel({ chapter }: Chapter) {
  const findings = shallowRef<Findings>(findingsOf(null))
  const intelVisible = ref(false)
  /** Looked up later, the price is no news. */
  const intelViewOnly = ref(false)
  const consumedWords = ref(0)
  /** What a sync found. It goes along with a save from the window, which may be closed and opened, or on the way out. */
  const syncIntel = shallowRef<IntelParts | null>(null)

  /** Paid for, and nowhere else yet. */
  const hasUnsavedIntel = () => syncIntel.value !== null && hasIntelData(findings.value)

  function showFound(event: StreamEvent, words: number) {
    findings.value = findingsOf(event)
    consumedWords.value = words
    intelViewOnly.value = false
    syncIntel.value = null
    intelVisible.value = true
  }

  function showSynced(event: StreamEvent, words: number) {
    showFound(event, words)
    syncIntel.value = pickIntel(event)
  }

  /** The findings of a restored text take the place of those on screen. */
  function replace(intel: Findings | null) {
    syncIntel.value = null
    if (intel) findings.value = intel
  }

  async function loadStoredIntel(): Promise<boolean> {
    if (!chapter.value?.id) {
      showToast('暂无章节情报')
      return false
    }
    showLoading('加载中...')
    const reply = await api.getChapter(chapter.value.id).catch(() => null)
    hideLoading()
    const stored = accepted(reply) && reply?.data ? storedFindings(reply.data) : undefined
    if (stored) replace(stored)
    else if (hasLoginToken()) showToast(stored === null ? '暂无章节情报' : '加载失败')
    return Boolean(stored)
  }

  async function showChapterIntel() {
    intelViewOnly.value = true
    if (hasIntelData(findings.value) || (await loadStoredIntel())) intelVisible.value = true
  }

  function close() {
    intelVisible.value = false
    if (hasUnsavedIntel()) showToast('本次同步的情报尚未保存，可点“情报”再次打开')
  }

  function settle() {
    intelVisible.value = false
    syncIntel.value = null
  }

  return {
    findings,
    intelVisible,
    intelViewOnly,
    consumedWords,
    syncIntel,
    hasUnsavedIntel,
    showFound,
    showSynced,
    replace,
    showChapterIntel,
    close,
    settle,
  }
}
