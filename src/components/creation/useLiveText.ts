import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import { runStream } from '@/view-modules/run-stream'
import { startGeneration, type StreamCallbacks } from '@/view-modules/stream-fetcher'
import { useMadeByAi } from './useMadeByAi'

interface LiveTextOptions {
  newPaidRequest: () => PaidRequest
  /**
   * If AI has sent no new text for this many milliseconds, the user may edit the text. If AI then sends more text, it
   * is still added. If the user has made changes, they stay, and the complete text of AI becomes the other version.
   * With 0, the user has to wait until AI has finished.
   */
  maxSilenceMs?: number
  onSilence?: () => void
  /**
   * The previous version of the text. Pass a ref that is stored on the device if this version has to survive a
   * restart of the app.
   */
  previousText?: Ref<string>
}

/**
 * Makes all streams look alike. Some send text together with `done`, in their last event: this text is first passed
 * on as an event of its own. Others end without an event that contains `done`: this event is added. If no text has
 * arrived by then, `isCutOff` tells `runStream` to keep the paid request pending.
 */
function normalizeEvents({ onChunk, onError }: StreamCallbacks): StreamCallbacks {
  let hasText = false
  return {
    onChunk(event) {
      if (event.content) hasText = true
      if (event.done && event.content) onChunk?.({ content: event.content })
      onChunk?.(event)
    },
    onComplete: () => onChunk?.(hasText ? { done: true } : { done: true, isCutOff: true }),
    onError,
  }
}

/**
 * A text that AI writes while the user is watching. The previous version stays in `text` until new text arrives.
 *
 * If AI fails, the previous version returns. If there was none, the unfinished text stays. If the service only stops
 * answering for a while (`maxSilenceMs`), the user can switch between the unfinished text and the previous version.
 */
export function useLiveText(
  text: Ref<string>,
  { newPaidRequest, maxSilenceMs = 0, onSilence, previousText = ref('') }: LiveTextOptions,
) {
  /** While this is true, the user cannot edit the text. */
  const writing = ref(false)
  const hasTextArrived = ref(false)
  const isWrittenByAi = useMadeByAi(() => text.value.trim() !== '')
  /**
   * The text to store on the device. While AI is writing, this is the previous version (if there is one), because the
   * new one is incomplete.
   */
  const textToStore = computed(() =>
    writing.value && previousText.value.trim() ? previousText.value : text.value,
  )
  let newestRun = 0

  let isPreviousByAi = false
  /** The text that AI has written so far, also after a failure. Empty once the text is complete. */
  let unfinishedText = ''
  const hasOtherVersion = computed(
    () => !writing.value && previousText.value.trim() !== '' && previousText.value !== text.value,
  )
  function swapVersions() {
    ;[text.value, previousText.value] = [previousText.value, text.value]
    ;[isWrittenByAi.value, isPreviousByAi] = [isPreviousByAi, isWrittenByAi.value]
  }

  const { start: restartSilenceTimer, stop: stopSilenceTimer } = useTimeoutFn(
    () => {
      writing.value = false
      onSilence?.()
    },
    maxSilenceMs,
    { immediate: false },
  )
  function noteActivity() {
    if (maxSilenceMs && writing.value) restartSilenceTimer()
  }

  /**
   * Lets AI write a new version. Resolves with an object that contains one of these:
   * - `finalEvent`: the last event of the stream.
   * - `failure`: the error message. It is empty if AI has ended without an error, but also without a text.
   *
   * Resolves with undefined in two cases: `write` was called again in the meantime, or AI failed after a long
   * silence, during which the user was already allowed to edit the text.
   */
  async function write(address: string, body: object) {
    const thisRun = ++newestRun
    /**
     * What `previousText` contained before this call, if the current text replaces it below. It may be put back if AI
     * fails.
     */
    let olderVersion = { text: '', isWrittenByAi: false }
    // If AI fails, the text in `previousText` is shown again. So store the current text there, unless AI has left it
    // unfinished: then keep the complete text that `previousText` already contains.
    if (!previousText.value.trim() || text.value !== unfinishedText) {
      olderVersion = { text: previousText.value, isWrittenByAi: isPreviousByAi }
      previousText.value = text.value
      isPreviousByAi = isWrittenByAi.value
    }
    const versionBefore = previousText.value
    let writtenText = text.value
    let receivedText = ''
    /**
     * Returns the ref that contains the text of AI. Usually this is `text`, but `previousText` if the user has tapped
     * 换成另一版 (`swapVersions`). Returns undefined if the user has edited the text of AI, or if `write` was called
     * again.
     */
    function findTarget() {
      if (thisRun !== newestRun) return undefined
      return [text, previousText].find(({ value }) => value === writtenText)
    }
    const isMainText = (target: Ref<string> | undefined) => Object.is(target, text)

    function handleStreamChunk(piece: string) {
      receivedText += piece
      const target = findTarget()
      if (!target) return
      noteActivity()
      if (isMainText(target)) isWrittenByAi.value = false
      else isPreviousByAi = false
      target.value = writtenText = unfinishedText = receivedText
      hasTextArrived.value = true
    }

    writing.value = true
    hasTextArrived.value = false
    const paidRequest = newPaidRequest()
    const request = {
      method: 'POST',
      headers: loginHeader(),
      body: JSON.stringify(body),
      isWanted: paidRequest,
    }
    const outcome = await runStream(
      (callbacks) =>
        startGeneration(`${API_BASE}/${address}`, request, normalizeEvents(callbacks)).then(noteActivity),
      handleStreamChunk,
      { paidRequest },
    )
    if (thisRun !== newestRun) return undefined
    stopSilenceTimer()
    const wasWriting = writing.value
    writing.value = false
    const result: { finalEvent: StreamEvent } | { failure: string } =
      'failure' in outcome || receivedText.trim() ? outcome : { failure: '' }
    const target = findTarget()
    if (!('failure' in result)) {
      unfinishedText = ''
      if (isMainText(target)) {
        previousText.value = ''
        isWrittenByAi.value = true
      } else if (target) isPreviousByAi = true
      // During a long silence, the user has edited the unfinished text. So the complete text becomes the other version,
      // unless the edited text is there because the user has tapped 换成另一版.
      else if (!wasWriting && previousText.value === versionBefore)
        [previousText.value, isPreviousByAi] = [receivedText, true]
      return result
    }
    // AI has failed, so show the previous version again. But if AI had sent nothing for a long time, the user was
    // already allowed to edit the unfinished text (`wasWriting` is false). In this case, keep the unfinished text.
    if (
      isMainText(target) &&
      receivedText &&
      previousText.value.trim() &&
      (wasWriting || !receivedText.trim())
    ) {
      text.value = previousText.value
      isWrittenByAi.value = isPreviousByAi
    }
    // If `text` and `previousText` are now the same, the user has no other version to switch to. So put back what
    // `previousText` contained before this call.
    if (previousText.value === text.value)
      [previousText.value, isPreviousByAi] = [olderVersion.text, olderVersion.isWrittenByAi]
    return wasWriting ? result : undefined
  }

  return { writing, hasTextArrived, isWrittenByAi, textToStore, hasOtherVersion, swapVersions, write }
}

export type LiveText = ReturnType<typeof useLiveText>
