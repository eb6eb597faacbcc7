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
   * After this many milliseconds without new text, the user may edit the text although AI has not finished. With 0,
   * the user has to wait until AI has finished. Text that arrives later is still added, unless the user has made
   * changes.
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
 * Makes all streams look alike. If the last event contains text, the text is also passed on as an event of its own.
 * If a stream ends without a last event, one is added.
 */
const normalizeEvents = ({ onChunk, onError }: StreamCallbacks): StreamCallbacks => ({
  onChunk(event) {
    if (event.done && event.content) onChunk?.({ content: event.content })
    onChunk?.(event)
  },
  onComplete: () => onChunk?.({ done: true }),
  onError,
})

/**
 * A text that AI writes while the user is watching. The previous version stays on the screen until new text arrives.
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
  const byAi = useMadeByAi(() => text.value.trim() !== '')
  /**
   * The text to store on the device. While AI is writing, this is the previous version, because the new one is
   * incomplete.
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
    ;[byAi.value, isPreviousByAi] = [isPreviousByAi, byAi.value]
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
   * - `done`: the last event of the stream.
   * - `failure`: the reason why AI failed. It is empty if AI has written nothing.
   *
   * Resolves with undefined in two cases: `write` was called again in the meantime, or AI failed after a long
   * silence, during which the user was already allowed to edit the text.
   */
  async function write(address: string, body: object) {
    const thisRun = ++newestRun
    /** The version that `previousText` contains before this call of `write` replaces it. */
    let olderVersion = { text: '', byAi: false }
    // Store the text of the editor in `previousText`, so that it can return if AI fails. But if the editor only shows
    // the unfinished text of an earlier failure, `previousText` keeps the version from before that failure.
    if (!previousText.value.trim() || text.value !== unfinishedText) {
      olderVersion = { text: previousText.value, byAi: isPreviousByAi }
      previousText.value = text.value
      isPreviousByAi = byAi.value
    }
    let writtenText = text.value
    let receivedText = ''
    /**
     * Returns the ref that contains the text written by this call. Usually this is `text`. If the user has switched
     * versions, it is `previousText`. Returns undefined if the user has edited the text, or if `write` was called
     * again.
     */
    function findTarget() {
      if (thisRun !== newestRun) return undefined
      return [text, previousText].find(({ value }) => value === writtenText)
    }
    const isMainText = (target: Ref<string> | undefined) => Object.is(target, text)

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
      (piece) => {
        receivedText += piece
        const target = findTarget()
        if (!target) return
        noteActivity()
        if (isMainText(target)) byAi.value = false
        else isPreviousByAi = false
        target.value = writtenText = unfinishedText = receivedText
        hasTextArrived.value = true
      },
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
        byAi.value = true
      } else if (target) isPreviousByAi = true
      return result
    }
    // AI has failed, so the previous version replaces the unfinished text. Exception: after a long silence of the
    // service, the user could already edit the unfinished text. It then stays, unless it is blank.
    if (
      isMainText(target) &&
      receivedText &&
      previousText.value.trim() &&
      (wasWriting || !receivedText.trim())
    ) {
      text.value = previousText.value
      byAi.value = isPreviousByAi
    }
    // After a failure, `text` and `previousText` may both contain the old text. The user then has no other version to
    // switch to, so `previousText` gets back the version that it contained before this call.
    if (previousText.value === text.value)
      [previousText.value, isPreviousByAi] = [olderVersion.text, olderVersion.byAi]
    return wasWriting ? result : undefined
  }

  return { writing, hasTextArrived, byAi, textToStore, hasOtherVersion, swapVersions, write }
}

export type LiveText = ReturnType<typeof useLiveText>
