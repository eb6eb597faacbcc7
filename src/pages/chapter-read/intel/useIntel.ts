import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { IntelParts } from '@/api/records/chapter-intel'
import { accepted } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import type { Chapter } from '../useChapter'
import { findingsOf, hasFindings, pickIntel, storedFindings, type Findings } from './findings'

/** The window with what the service found: after a run, after a sync (which waits to be saved), or looked up. */
export function useIntel({ chapter }: Chapter) {
  const findings = shallowRef<Findings>(findingsOf(null))
  const visible = ref(false)
  const consumedWords = ref<number>()
  /** What a sync found; it goes to the service with a save from the window. */
  const syncIntel = shallowRef<IntelParts | null>(null)

  function showFound(event: Record<string, any>, words: number, synced = false) {
    findings.value = findingsOf(event)
    consumedWords.value = words
    syncIntel.value = synced ? pickIntel(event) : null
    visible.value = true
  }

  /** The findings of a restored text take the place of those on screen. */
  function replace(intel: Record<string, any> | null | undefined) {
    syncIntel.value = null
    if (intel) findings.value = findingsOf(intel)
  }

  async function loadStored(): Promise<boolean> {
    if (!chapter.value?.id) {
      showToast('暂无章节情报')
      return false
    }
    showLoading('加载中...')
    const reply = await api.getChapter(chapter.value.id).catch(() => null)
    hideLoading()
    const stored = accepted(reply) && reply?.data ? storedFindings(reply.data) : undefined
    if (stored) findings.value = stored
    else showToast(stored === null ? '暂无章节情报' : '加载失败')
    return Boolean(stored)
  }

  async function look() {
    consumedWords.value = undefined
    syncIntel.value = null
    if (hasFindings(findings.value) || (await loadStored())) visible.value = true
  }

  function close() {
    visible.value = false
    syncIntel.value = null
  }

  return { findings, visible, consumedWords, syncIntel, showFound, replace, look, close }
}
