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
  /** What each run is for. */
  newPaidRequest: () => PaidRequest
  /** Milliseconds without a word after which the author may write; what still arrives joins a text left alone. */
  maxSilenceMs?: number
  onSilence?: () => void
  /** Where the text waits that a run may replace, for whoever keeps it longer than the app runs. */
  previousText?: Ref<string>
}

/** The final object may bring the last words with it, and a stream that ends by itself is complete without one. */
const toText = ({ onChunk, onError }: StreamCallbacks): StreamCallbacks => ({
  onChunk(event) {
    if (event.done && event.content) onChunk?.({ content: event.content })
    onChunk?.(event)
  },
  onComplete: () => onChunk?.({ done: true }),
  onError,
})

/**
 * A text that a paid run writes. The former one stays until the first new piece is here, and comes back when the run
 * fails; where there was none, what has arrived stays. After a long silence the author has both, and chooses.
 */
export function useLiveText(
  text: Ref<string>,
  { newPaidRequest, maxSilenceMs = 0, onSilence, previousText = ref('') }: LiveTextOptions,
) {
  /** Nothing else may change the text. */
  const writing = ref(false)
  const hasArrived = ref(false)
  const byAi = useMadeByAi(() => text.value.trim() !== '')
  /** What is left should the run never end: of two texts the whole one. */
  const textToStore = computed(() =>
    writing.value && previousText.value.trim() ? previousText.value : text.value,
  )
  let newest = 0

  let formerByAi = false
  /** What a run has left of a text that it never finished. */
  let unfinished = ''
  /** A text that the author may have instead. */
  const hasOther = computed(
    () => !writing.value && previousText.value.trim() !== '' && previousText.value !== text.value,
  )
  function swap() {
    ;[text.value, previousText.value] = [previousText.value, text.value]
    ;[byAi.value, formerByAi] = [formerByAi, byAi.value]
  }

  const { start: awaitWords, stop: stopWaiting } = useTimeoutFn(
    () => {
      writing.value = false
      onSilence?.()
    },
    maxSilenceMs,
    { immediate: false },
  )
  const listen = () => void (maxSilenceMs && writing.value && awaitWords())

  /**
   * Resolves with the final object, or with why there is none; the failure is empty when no text came. A run that was
   * overtaken by another, or fails when its silence has been told, resolves with undefined.
   */
  async function write(address: string, body: object) {
    const own = ++newest
    /** What the author could have instead before this run. */
    let other = { text: '', byAi: false }
    // Half a text takes the place of no whole one.
    if (!previousText.value.trim() || text.value !== unfinished) {
      other = { text: previousText.value, byAi: formerByAi }
      previousText.value = text.value
      formerByAi = byAi.value
    }
    let written = text.value
    let received = ''
    /** The author may have set the run's text aside, or typed over it; and another run may have begun. */
    function place() {
      if (own !== newest) return undefined
      return [text, previousText].find(({ value }) => value === written)
    }
    const isShown = (ours: Ref<string> | undefined) => Object.is(ours, text)

    writing.value = true
    hasArrived.value = false
    const paidRequest = newPaidRequest()
    const request = {
      method: 'POST',
      headers: loginHeader(),
      body: JSON.stringify(body),
      isWanted: paidRequest,
    }
    const outcome = await runStream(
      (callbacks) => startGeneration(`${API_BASE}/${address}`, request, toText(callbacks)).then(listen),
      (piece) => {
        received += piece
        const ours = place()
        if (!ours) return
        listen()
        if (isShown(ours)) byAi.value = false
        else formerByAi = false
        ours.value = written = unfinished = received
        hasArrived.value = true
      },
      { paidRequest },
    )
    if (own !== newest) return undefined
    stopWaiting()
    const isAwaited = writing.value
    writing.value = false
    const result: { done: StreamEvent } | { failure: string } =
      'failure' in outcome || received.trim() ? outcome : { failure: '' }
    const ours = place()
    if (!('failure' in result)) {
      unfinished = ''
      if (isShown(ours)) {
        previousText.value = ''
        byAi.value = true
      } else if (ours) formerByAi = true
      return result
    }
    if (isShown(ours) && received && previousText.value.trim() && (isAwaited || !received.trim())) {
      text.value = previousText.value
      byAi.value = formerByAi
    }
    // Nothing has taken its place.
    if (previousText.value === text.value) [previousText.value, formerByAi] = [other.text, other.byAi]
    return isAwaited ? result : undefined
  }

  return { writing, hasArrived, byAi, textToStore, hasOther, swap, write }
}

export type LiveText = ReturnType<typeof useLiveText>
