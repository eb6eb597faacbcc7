import { ref, watch } from 'vue'
import { serviceReply, isReplyLost, refusalReason } from '@/api/outcomes'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { withoutAsterisks } from '@/components/editor/normalize-chapter-text'
import { saveInOrder } from '@/components/editor/save-in-order'
import type { EditorText, TextWithIntel } from '@/components/editor/useEditorText'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { useStillWanted } from '@/composables/useStillWanted'
import { hideLoading, showLoading, showModal, showToast } from '@/platform/dialogs'
import type { HttpRequest } from '@/platform/http'
import { ensureLogin } from '@/shell/ensure-login'
import { hasLoginToken } from '@/shell/login-gates'
import { requestHistory, type VersionedTextRules } from '../versioned-text'

/**
 * A restored version as the service returns it. For a chapter it also contains what AI has found in the text, such as
 * new characters.
 */
export type RestoredVersion = { content: string } & Record<string, any>

const busyText = '正文还在生成，请稍候再恢复'

/**
 * The earlier versions of a text, which the user can restore. The service stores those that AI has written. If a text
 * that the user has typed or changed is replaced in the editor, it is kept only on this device, in `replacedTexts`.
 */
export function useGenerationHistory(
  textRules: VersionedTextRules,
  { isAiBusy, replacedTexts, restoreText, treatAsUnsaved }: EditorText,
  onRestored: (text: string, version: RestoredVersion) => void,
) {
  const historyVisible = ref(false)
  const selectedId = ref<Id>()
  const isWanted = useStillWanted()

  async function requestData(
    action: string,
    requestFields: Pick<HttpRequest, 'params' | 'data'>,
    failureText: string,
  ) {
    const reply = await requestHistory(textRules, action, requestFields)
    if (reply.status === 401) await ensureLogin()
    const { status, data } = reply
    if (status !== 200 || isReplyLost(data))
      throw { status, msg: refusalReason(serviceReply(reply), failureText) }
    return data
  }

  async function loadHistoryPage({ page }: PageRequest) {
    const params = { ...textRules.idFields(), page, page_size: 20 }
    const reply = await requestData(textRules.actions.list, { params }, '获取生成历史失败').catch((error) => {
      throw error.msg ? error : { msg: '加载失败，请重试' }
    })
    if (reply.code && !isSuccess(reply)) throw { msg: replyText(reply, '获取生成历史失败') }
    // If the reply does not mention pages, it contains the whole history.
    return { pagination: { total_pages: 1 }, ...reply }
  }
  const list = usePagedList<GenerationHistoryItem>(loadHistoryPage)
  watch(list.error, (text) => text && hasLoginToken() && showToast(text))

  function openGenerationHistory() {
    selectedId.value = undefined
    historyVisible.value = true
    void list.clearAndReload()
  }

  const closeGenerationHistory = () => void (historyVisible.value = false)

  function restoreReplacedText(replacedText: TextWithIntel<any>) {
    if (isAiBusy.value) return showToast(busyText)
    restoreText(replacedText)
    closeGenerationHistory()
    showToast('已恢复到编辑器，请保存')
  }

  async function restoreGenerationVersion({ id, generation_no }: GenerationHistoryItem) {
    if (isAiBusy.value) return showToast(busyText)
    const { confirm } = await showModal({
      title: '确认恢复',
      content: `确定恢复到第 ${generation_no} 次生成的内容？\n\n当前编辑器内容将被覆盖，此操作不可撤销。`,
      confirmText: '确定恢复',
    })
    if (!confirm) return
    showLoading('恢复中...')
    const { restoredTextKey } = textRules
    let markStillSaved: (() => void) | undefined
    function sendRestore() {
      if (restoredTextKey) markStillSaved = treatAsUnsaved()
      return requestData('restore_generation_version', { data: { history_id: id } }, '恢复失败')
    }
    try {
      const reply = await (restoredTextKey ? saveInOrder(restoredTextKey, sendRestore) : sendRestore())
      if (!isWanted()) return
      if (!isSuccess(reply)) {
        markStillSaved?.()
        return showToast(replyText(reply, '恢复失败'))
      }
      const version = { ...reply, ...reply.data }
      if (!version.content) return showToast('恢复失败：未获取到内容')
      if (isAiBusy.value) return showToast(busyText)
      onRestored(withoutAsterisks(version.content).replace(/(\r\n?|\n)+/g, '\n\n'), version)
      closeGenerationHistory()
      showToast({ title: textRules.restoredMessage, icon: 'success' })
    } catch (error: any) {
      // After a server error, the version may have been restored all the same. Only a 4xx status proves that it was
      // not.
      if (error?.status >= 400 && error.status < 500) markStillSaved?.()
      if (isWanted() && hasLoginToken()) showToast(error?.msg || '恢复失败，请重试')
    } finally {
      hideLoading()
    }
  }

  return {
    historyVisible,
    list,
    selectedId,
    replacedTexts,
    openGenerationHistory,
    closeGenerationHistory,
    restoreGenerationVersion,
    restoreReplacedText,
  }
}
