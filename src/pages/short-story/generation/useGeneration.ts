import { onScopeDispose, ref } from 'vue'
import { API_BASE } from '@/api'
import {
  containsAny,
  incompleteResultText,
  GENERATION_INTERRUPT_TEXT,
  networkText,
  generationNetworkKeywords,
  shortStoryRefusalKeywords,
} from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { LibrarySelection } from '@/api/records/library'
import type { StreamEvent } from '@/api/streams/stream-events'
import { publicIdsOf } from '@/components/libraries/library-entries'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { switchTab } from '@/platform/pages'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { Purchase } from '@/shell/purchase-prompts'
import { runStoryStream } from '@/view-modules/run-short-story-stream'
import type { StreamCallbacks, StreamRequest } from '@/view-modules/stream-fetcher'
import type { StoryWorkspace } from '../workspace'

const generationGuardMs = 10_000
const purchaseDelayMs = 1500
const maybeWrittenText = '如果服务端已开始写作，写好的正文会出现在“历史”中。'
const oldTextHint = '生成前的正文可在“历史”中找到'

interface GenerationOptions {
  pickMaterials: () => Promise<LibrarySelection | null>
  /**
   * Asks the user whether AI should write the story. This costs credits, but the service does not tell the price in
   * advance.
   */
  confirm: () => Promise<boolean>
  startStream: (url: string, request: StreamRequest, callbacks: StreamCallbacks) => void
}

const finalText = ({ formatted_content }: StreamEvent, received: string): string =>
  typeof formatted_content === 'string' && formatted_content.trim() ? formatted_content : received

/**
 * Lets AI write the whole story. The user first picks entries of their library that AI should use, such as writing
 * styles, and confirms that AI should write. Then the text appears as it arrives.
 */
export function useGeneration(workspace: StoryWorkspace, options: GenerationOptions) {
  const { storyId, story, plannedCastFields, editor, storyText, setWordCount, showStoryToast } = workspace
  /** What AI says about the story that it has just written. */
  const evaluation = ref('')
  const isWanted = useStillWanted()

  /**
   * Set for ten seconds after a tap on the button that lets AI write, so that further taps are refused. Cleared
   * earlier if AI has finished or failed.
   */
  let tapGuard: ReturnType<typeof setTimeout> | undefined
  function releaseGenerationGuard() {
    clearTimeout(tapGuard)
    tapGuard = undefined
  }
  onScopeDispose(releaseGenerationGuard)

  async function startShortStoryGeneration() {
    if (editor.isAiBusy.value) return
    if (!Number(story.value?.target_words)) return openLengthField()
    if (tapGuard) return showStoryToast('请勿重复点击生成按钮', 'info')
    tapGuard = setTimeout(releaseGenerationGuard, generationGuardMs)
    try {
      const paidRequest = createPaidRequest({ kind: 'short_story_text', subject: storyId, isWanted })
      const materials = (await paidRequest.confirmRetry()) && (await options.pickMaterials())
      if (!materials) return releaseGenerationGuard()
      if ((await options.confirm()) && isWanted()) await runGeneration(materials, paidRequest)
    } catch {
      releaseGenerationGuard()
      showStoryToast(GENERATION_INTERRUPT_TEXT, 'error')
    }
  }

  /**
   * Called if the story has no length, for example because the user has begun it by hand. AI needs the length, so
   * this shows an error and opens the form in which the user can enter it.
   */
  function openLengthField() {
    showStoryToast('小说信息加载失败', 'error')
    workspace.infoTab.value = 'basic'
    workspace.isInfoOpen.value = true
  }

  function requestFor(materials: LibrarySelection): StreamRequest {
    const { target_words, story_background, main_plot, category } = story.value!
    const body = {
      novel_id: storyId,
      target_words,
      story_background: story_background || '',
      main_plot: main_plot || '',
      ...plannedCastFields.value,
      category,
      private_library: materials,
      public_library_ids: publicIdsOf(materials),
    }
    return { method: 'POST', headers: loginHeader(), body: JSON.stringify(body) }
  }

  async function runGeneration(materials: LibrarySelection, paidRequest: PaidRequest) {
    const url = `${API_BASE}/chapter.php?action=generate_short_story_stream`
    const request = requestFor(materials)
    const run = editor.beginRun()
    run.clearForNewText()
    paidRequest.markSent()
    const outcome = await runStoryStream(
      (callbacks) => options.startStream(url, request, callbacks),
      run.add,
      { paidRequest },
    )
    releaseGenerationGuard()
    // If the user has left the page, show nothing. On leaving, the page has already said that the new text will be in
    // the history.
    if (!isWanted()) return
    const result = 'finalEvent' in outcome ? finalText(outcome.finalEvent, storyText.value) : ''
    if ('finalEvent' in outcome && result.trim()) {
      run.finish(result)
      setWordCount(Number(outcome.finalEvent.word_count) || storyText.value.length)
      evaluation.value = outcome.finalEvent.ai_evaluation
      if (run.hasReplacedText()) showStoryToast(oldTextHint, 'info')
      return
    }
    const isPartial = run.fail({ restoresOldText: false })
    if (isPartial) setWordCount(storyText.value.length)
    const replacedNote = isPartial && run.hasReplacedText() ? `\n${oldTextHint}` : ''
    const failure = 'failure' in outcome ? outcome.failure : incompleteResultText
    if (paidRequest.isPending()) reportFailure(`${failure}\n\n${maybeWrittenText}`, replacedNote, showAlert)
    else reportFailure(failure, replacedNote)
  }

  function reportFailure(
    message: string,
    replacedNote: string,
    showMessage: (text: string) => unknown = (text) => showStoryToast(text, 'error'),
  ) {
    // If the message mentions a network error or a timeout, show `GENERATION_INTERRUPT_TEXT` instead, which says that the
    // writing continues in the background. `networkText` alone means that the writing never began, so this message
    // stays as it is.
    const isNetwork = message !== networkText && containsAny(message.toLowerCase(), generationNetworkKeywords)
    void reportFailedRun({
      message: isNetwork ? GENERATION_INTERRUPT_TEXT : message,
      purchaseKeywords: shortStoryRefusalKeywords,
      isWanted,
      showMessage: (reason) => void showMessage(reason + replacedNote),
      offerPurchase: openPurchaseLater,
    })
  }

  /**
   * Opens the page for purchases after a moment. This closes the story's page, but the unsaved text stays on the
   * device.
   */
  function openPurchaseLater(purchase: Purchase, message: string) {
    showStoryToast(purchase === 'credits' ? '字数不足,请前往VIP中心购买字包' : message, 'error')
    setTimeout(() => isWanted() && switchTab('/pages/vip/vip'), purchaseDelayMs)
  }

  return { evaluation, startShortStoryGeneration }
}
