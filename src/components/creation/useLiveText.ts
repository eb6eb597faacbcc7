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
   * After this many milliseconds without new text, the user may edit the text although AI has not finished. 0 means
   * no limit. Text that arrives later is still added, unless the user has made changes.
   */
  maxSilenceMs?: number
  onSilence?: () => void
  /**
   * The version before the last run. Pass a ref that is stored on the device if it has to survive a restart of the
   * app.
   */
  previousText?: Ref<string>
}

/**
 * Corrects two differences between streams: the last event may contain text, and some streams end without a last
 * event.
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
 * A text that AI writes while the user is watching.
 *
 * The previous version stays on the screen until new text arrives. If the run fails, the previous version is
 * restored; if there was none, the unfinished text stays. If the service stops answering, the user can switch between
 * both versions.
 */
export function useLiveText(
  text: Ref<string>,
  { newPaidRequest, maxSilenceMs = 0, onSilence, previousText = ref('') }: LiveTextOptions,
) {
  /** While this is true, the user cannot edit the text. */
  const writing = ref(false)
  const hasTextArrived = ref(false)
  const byAi = useMadeByAi(() => text.value.trim() !== '')
  /** The version to store on the device: while AI is writing, the complete version from before. */
  const textToStore = computed(() =>
    writing.value && previousText.value.trim() ? previousText.value : text.value,
  )
  let newestRun = 0

  let isPreviousByAi = false
  /** What the last run has written, if it did not finish. */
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
  const noteActivity = () => void (maxSilenceMs && writing.value && restartSilenceTimer())

  /**
   * Lets AI write a new version. Resolves with the last event of the stream, or with the reason for a failure, which
   * is empty if no text arrived.
   *
   * Resolves with undefined if another run has begun, or if the run fails after the user was allowed to edit the
   * text.
   */
  async function write(address: string, body: object) {
    const thisRun = ++newestRun
    /** The version that this run replaces in `previousText`. It is put back if the run changes nothing. */
    let olderVersion = { text: '', byAi: false }
    // Keep the current text as the previous version. However, text that a failed run has left unfinished must not
    // replace a complete version.
    if (!previousText.value.trim() || text.value !== unfinishedText) {
      olderVersion = { text: previousText.value, byAi: isPreviousByAi }
      previousText.value = text.value
      isPreviousByAi = byAi.value
    }
    let writtenText = text.value
    let receivedText = ''
    /**
     * Returns the ref that contains this run's text: `text`, or `previousText` if the user has switched versions.
     * Returns undefined if the user has edited the text, or if another run has begun.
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
    const result: { done: StreamEvent } | { failure: string } =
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
    // Restore the previous version, because the run has failed. If the user was already allowed to edit the
    // unfinished text, it stays, unless it is blank.
    if (
      isMainText(target) &&
      receivedText &&
      previousText.value.trim() &&
      (wasWriting || !receivedText.trim())
    ) {
      text.value = previousText.value
      byAi.value = isPreviousByAi
    }
    // The text is the previous version again. Put back the older version, so that the user can still switch to it.
    if (previousText.value === text.value)
      [previousText.value, isPreviousByAi] = [olderVersion.text, olderVersion.byAi]
    return wasWriting ? result : undefined
  }

  return { writing, hasTextArrived, byAi, textToStore, hasOtherVersion, swapVersions, write }
}

export type LiveText = ReturnType<typeof useLiveText>
