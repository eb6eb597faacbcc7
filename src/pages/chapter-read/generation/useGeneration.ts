import { API_BASE, convertToFriendlyMessage } from '@/api'
import { cancelledText, chapterRefusalKeywords, incompleteResultText } from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { LibrarySelection } from '@/api/records/library'
import { listOrEmpty } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import { publicIdsOf } from '@/components/libraries/library-entries'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showModal, showToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { runStream } from '@/view-modules/run-stream'
import type { StreamCallbacks, StreamRequest } from '@/view-modules/stream-fetcher'
import { pickIntel } from '../intel/parse-intel'
import type { ChapterState } from '../useChapter'
import type { ChapterText } from '../useChapterText'

const maxAdviceLength = 12_000
const warning = [
  '⚠️ 请确保网络畅通，并保持该页面始终显示在最上方',
  '若屏幕关闭/切换应用/网络波动易导致生成失败',
  '生成一旦开始后将不予退还生成失败字数',
  '若多次出现生成失败，请联系运营老师反馈',
  '确定继续生成吗？',
]
const adviceNote = '按所选审查建议重新生成整章。生成成功后会替换当前正文，仍按原规则消耗字包。'

const finalText = ({ formatted_content, content }: StreamEvent, received: string): string =>
  typeof formatted_content === 'string' ? formatted_content : content || received

interface GenerationOptions {
  pickMaterials: () => Promise<LibrarySelection | null>
  startStream: (url: string, request: StreamRequest, callbacks: StreamCallbacks) => Promise<boolean>
  onFinished: (event: StreamEvent) => void
}

/**
 * Lets AI write the whole chapter. The user first picks library entries that AI uses for the text, such as writing
 * styles, and accepts the price. Then the text appears as it arrives.
 */
export function useGeneration(
  { chapter, loading }: ChapterState,
  chapterText: ChapterText,
  options: GenerationOptions,
) {
  let preparing = false
  const isWanted = useStillWanted()

  async function pickMaterialsAndConfirm(advice: string) {
    const materials = await options.pickMaterials()
    if (!materials) return null
    const lines = advice ? [adviceNote, ...warning] : warning
    const { confirm } = await showModal({
      title: '提示',
      content: lines.join('\n\n'),
      closesOnOutsideTap: true,
    })
    return confirm ? materials : null
  }

  async function requestGeneration(selectedAdvice?: unknown) {
    if (!isWanted() || !chapter.value || loading.value || chapterText.isAiBusy.value || preparing) return
    const advice = typeof selectedAdvice === 'string' ? selectedAdvice.trim() : ''
    if ([...advice].length > maxAdviceLength) return showToast('请选择不超过 12000 字的审查建议')
    preparing = true
    try {
      const paidRequest = createPaidRequest({ kind: 'chapter_text', subject: chapter.value.id, isWanted })
      const materials = (await paidRequest.confirmRetry()) && (await pickMaterialsAndConfirm(advice))
      if (materials) void runGeneration(materials, advice, paidRequest)
    } catch (error: any) {
      showToast(error?.message || '暂时无法打开生成设置，请重试')
    } finally {
      preparing = false
    }
  }

  async function runGeneration(materials: LibrarySelection, advice: string, paidRequest: PaidRequest) {
    const body = {
      chapter_id: chapter.value!.id,
      timeline_ids: listOrEmpty(chapter.value!.timeline_ids),
      private_library: materials,
      public_library_ids: publicIdsOf(materials),
      ...(advice && { assistant_advice: advice }),
    }
    const request = {
      method: 'POST',
      headers: loginHeader(),
      body: JSON.stringify(body),
      isWanted: paidRequest,
    }
    const run = chapterText.beginRun()
    const outcome = await runStream(
      async (callbacks) => {
        const url = `${API_BASE}/chapter.php?action=generate_content_stream`
        if (await options.startStream(url, request, callbacks)) run.clearForNewText()
      },
      run.add,
      { paidRequest },
    )
    // Show nothing if the user has left the page. A message told them then that the new text will be in the history.
    if (!isWanted()) return
    const newText = 'finalEvent' in outcome ? finalText(outcome.finalEvent, chapterText.editorText.value) : ''
    if ('finalEvent' in outcome && newText.trim()) {
      run.finish(newText, pickIntel(outcome.finalEvent))
      if (run.hasReplacedText()) showToast('生成前的正文可在“历史”中找到')
      return options.onFinished(outcome.finalEvent)
    }
    const isPartial = run.fail({ restoresOldText: advice !== '' })
    const failure = 'failure' in outcome ? outcome.failure : incompleteResultText
    reportFailure(failure, paidRequest.isPending(), isPartial && run.hasReplacedText())
  }

  function reportFailure(message: string, isReplyLost: boolean, hasReplacedText: boolean) {
    const isIncomplete = message === incompleteResultText
    const notes = [
      // The service finishes a text that it has begun, even if the connection breaks.
      (isReplyLost || isIncomplete) && '\n\n如果服务端已开始写作，完整正文稍后会出现在“历史”中。',
      hasReplacedText && '\n\n生成前的正文可在“历史”中找到。',
    ]
    const reason = convertToFriendlyMessage(message) || message
    void reportFailedRun({
      message: message === cancelledText ? message : [reason, ...notes].filter(Boolean).join(''),
      purchaseKeywords: chapterRefusalKeywords,
      isWanted,
      showMessage: (content) =>
        void showModal({
          title: isReplyLost && !isIncomplete ? '提示' : '生成失败',
          content,
          showCancel: false,
          confirmText: '知道了',
        }),
    })
  }

  return { requestGeneration }
}
