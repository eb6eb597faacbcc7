import { ref, watch } from 'vue'
import type { ChapterIntel } from '@/api/records/chapter-intel'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { hideLoading, showLoading, showModal, showToast } from '@/platform/dialogs'
import type { HttpRequest } from '@/platform/http'
import { checkLogin } from '@/shell/check-login'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'
import { askHistory } from './ask-history'

async function ask(action: string, sent: Pick<HttpRequest, 'params' | 'data'>, failure: string) {
  const reply = await askHistory(action, sent)
  if (reply.status === 401) void checkLogin()
  if (reply.status !== 200 || !reply.data) throw { msg: failure }
  return reply.data
}

const busyText = '正文还在生成，请稍候再恢复'

/** The texts that the service has generated for the chapter, and the one that only this device still has. */
export function useHistory(
  { chapter }: Chapter,
  { generating, setAside, takeBack }: ChapterText,
  onRestored: (text: string, intel?: Partial<ChapterIntel>) => void,
) {
  const historyVisible = ref(false)
  const selected = ref<Id>()
  const list = usePagedList<GenerationHistoryItem>(async ({ page }) => {
    const params = { chapter_id: chapter.value!.id, page, page_size: 20 }
    const reply = await ask('get_generation_history_list', { params }, '获取生成历史失败').catch((error) => {
      throw error.msg ? error : { msg: '加载失败，请重试' }
    })
    if (reply.code && !accepted(reply)) throw { msg: replyText(reply, '获取生成历史失败') }
    // Without a word about pages this one is all there is.
    return { pagination: { total_pages: 1 }, ...reply }
  })
  watch(list.error, (text) => text && showToast(text))

  function openHistoryPanel() {
    selected.value = undefined
    historyVisible.value = true
    void list.restart()
  }

  const closeHistoryPanel = () => void (historyVisible.value = false)

  function finish() {
    closeHistoryPanel()
    showToast('已恢复到编辑器，请保存')
  }

  function restoreSetAside(held: (typeof setAside.value)[number]) {
    if (generating.value) return showToast(busyText)
    takeBack(held)
    finish()
  }

  async function restoreGenerationVersion({ id, generation_no }: GenerationHistoryItem) {
    if (generating.value) return showToast(busyText)
    const { confirm } = await showModal({
      title: '确认恢复',
      content: `确定恢复到第 ${generation_no} 次生成的内容？\n\n当前编辑器内容将被覆盖，此操作不可撤销。`,
      confirmText: '确定恢复',
    })
    if (!confirm) return
    showLoading('恢复中...')
    try {
      const reply = await ask('restore_generation_version', { data: { history_id: id } }, '恢复失败')
      if (!accepted(reply)) return showToast(replyText(reply, '恢复失败'))
      const version = { ...reply, ...reply.data }
      if (!version.content) return showToast('恢复失败：未获取到内容')
      if (generating.value) return showToast(busyText)
      const text = version.content.replaceAll('*', ' ').replace(/(\r\n?|\n)+/g, '\n\n')
      onRestored(text, version.chapter_intel)
      finish()
    } catch (error: any) {
      showToast(error?.msg || '恢复失败，请重试')
    } finally {
      hideLoading()
    }
  }

  return {
    historyVisible,
    list,
    selected,
    setAside,
    openHistoryPanel,
    closeHistoryPanel,
    restoreGenerationVersion,
    restoreSetAside,
  }
}
