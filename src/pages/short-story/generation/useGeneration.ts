import { onScopeDispose, ref } from 'vue'
import { API_BASE } from '@/api'
import {
  containsAny,
  incompleteText,
  interruptedText,
  networkText,
  generationNetworkKeywords,
  storyRunKeywords,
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
import { runStoryStream } from '@/view-modules/run-story-stream'
import type { StreamCallbacks, StreamRequest } from '@/view-modules/stream-fetcher'
import type { StoryWorkspace } from '../workspace'

const guardTime = 10_000
const untilPurchase = 1500
const writtenText = '如果服务端已开始写作，写好的正文会出现在“历史”中。'
const asideText = '生成前的正文可在“历史”中找到'

interface GenerationOptions {
  pickMaterials: () => Promise<LibrarySelection | null>
  /** The run costs words that no quote tells: the author agrees to that here. */
  confirm: () => Promise<boolean>
  startStream: (url: string, request: StreamRequest, callbacks: StreamCallbacks) => void
}

const finalText = ({ formatted_content }: StreamEvent, received: string): string =>
  typeof formatted_content === 'string' && formatted_content.trim() ? formatted_content : received

/** Writes the whole story: materials, warning, and the text as it arrives. */
export function useGeneration(workspace: StoryWorkspace, options: GenerationOptions) {
  const { storyId, story, cast, text, storyText, noteWords, showStoryToast } = workspace
  /** What the service thinks of the story that it has just written. */
  const evaluation = ref('')
  const isWanted = useStillWanted()

  let guard: ReturnType<typeof setTimeout> | undefined
  function release() {
    clearTimeout(guard)
    guard = undefined
  }
  onScopeDispose(release)

  async function startShortStoryGeneration() {
    if (text.generating.value) return
    if (!Number(story.value?.target_words)) return askForLength()
    if (guard) return showStoryToast('请勿重复点击生成按钮', 'info')
    guard = setTimeout(release, guardTime)
    try {
      const paidRequest = createPaidRequest({ kind: 'short_story_text', subject: storyId, isWanted })
      const selection = (await paidRequest.confirmRetry()) && (await options.pickMaterials())
      if (!selection) return release()
      if ((await options.confirm()) && isWanted()) await write(selection, paidRequest)
    } catch {
      release()
      showStoryToast(interruptedText, 'error')
    }
  }

  /** A story begun by hand has no length until its author says one. */
  function askForLength() {
    showStoryToast('小说信息加载失败', 'error')
    workspace.infoTab.value = 'basic'
    workspace.infoOpen.value = true
  }

  function requestFor(selection: LibrarySelection): StreamRequest {
    const { target_words, story_background, main_plot, category } = story.value!
    const body = {
      novel_id: storyId,
      target_words,
      story_background: story_background || '',
      main_plot: main_plot || '',
      ...cast.value,
      category,
      private_library: selection,
      public_library_ids: publicIdsOf(selection),
    }
    return { method: 'POST', headers: loginHeader(), body: JSON.stringify(body) }
  }

  async function write(selection: LibrarySelection, paidRequest: PaidRequest) {
    const url = `${API_BASE}/chapter.php?action=generate_short_story_stream`
    const request = requestFor(selection)
    const run = text.beginRun()
    run.startWriting()
    paidRequest.markSent()
    const outcome = await runStoryStream(
      (callbacks) => options.startStream(url, request, callbacks),
      run.add,
      { paidRequest },
    )
    release()
    // Whoever left has been told where to find it.
    if (!isWanted()) return
    const result = 'done' in outcome ? finalText(outcome.done, storyText.value) : ''
    if ('done' in outcome && result.trim()) {
      run.finish(result)
      noteWords(Number(outcome.done.word_count) || storyText.value.length)
      evaluation.value = outcome.done.ai_evaluation
      if (run.hasReplacedText()) showStoryToast(asideText, 'info')
      return
    }
    const isPartial = run.fail({ replacing: false })
    if (isPartial) noteWords(storyText.value.length)
    const note = isPartial && run.hasReplacedText() ? `\n${asideText}` : ''
    const failure = 'failure' in outcome ? outcome.failure : incompleteText
    if (paidRequest.isPending()) report(`${failure}\n\n${writtenText}`, note, showAlert)
    else report(failure, note)
  }

  function report(
    message: string,
    note: string,
    say: (text: string) => unknown = (text) => showStoryToast(text, 'error'),
  ) {
    // Without a connection nothing has begun that could go on elsewhere.
    const isNetwork = message !== networkText && containsAny(message.toLowerCase(), generationNetworkKeywords)
    void reportFailedRun({
      message: isNetwork ? interruptedText : message,
      purchaseKeywords: storyRunKeywords,
      isWanted,
      showMessage: (reason) => void say(reason + note),
      offerPurchase: leadToPurchase,
    })
  }

  /** The text stays on the device meanwhile: the way there closes the page. */
  function leadToPurchase(purchase: Purchase, message: string) {
    showStoryToast(purchase === 'words' ? '字数不足,请前往VIP中心购买字包' : message, 'error')
    setTimeout(() => isWanted() && switchTab('/pages/vip/vip'), untilPurchase)
  }

  return { evaluation, startShortStoryGeneration }
}
