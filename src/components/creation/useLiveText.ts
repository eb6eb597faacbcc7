import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { StillWanted } from '@/api/quote'
import type { StreamEvent } from '@/api/streams/stream-events'
import { runStream } from '@/view-modules/run-stream'
import { startGeneration, type StreamCallbacks } from '@/view-modules/stream-fetcher'

interface LiveTextOptions {
  isWanted: StillWanted
  /** Milliseconds without a word after which the author may write; what still arrives joins a text left alone. */
  patience?: number
  onSilence?: () => void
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
 * fails; where there was none, what has arrived stays.
 */
export function useLiveText(text: Ref<string>, { isWanted, patience = 0, onSilence }: LiveTextOptions) {
  /** Nothing else may change the text. */
  const writing = ref(false)
  const hasArrived = ref(false)
  const former = ref('')
  /** What is left should the run never end: of two texts the whole one. */
  const lasting = computed(() => (writing.value && former.value.trim() ? former.value : text.value))
  let newest = 0

  const { start: awaitWords, stop: stopWaiting } = useTimeoutFn(
    () => {
      writing.value = false
      onSilence?.()
    },
    patience,
    { immediate: false },
  )
  const listen = () => void (patience && writing.value && awaitWords())

  /**
   * Resolves with the final object, or with why there is none; the failure is empty when no text came. A run that was
   * overtaken by another, or fails when its silence has been told, resolves with undefined.
   */
  async function write(address: string, body: object) {
    const own = ++newest
    former.value = text.value
    let written = text.value
    let received = ''
    const put = (next: string) => void (text.value = written = next)
    /** No other run has begun, and the author has not typed since. */
    const isOurs = () => own === newest && text.value === written

    writing.value = true
    hasArrived.value = false
    const request = { method: 'POST', headers: loginHeader(), body: JSON.stringify(body), isWanted }
    const outcome = await runStream(
      (callbacks) => startGeneration(`${API_BASE}/${address}`, request, toText(callbacks)).then(listen),
      (piece) => {
        received += piece
        if (!isOurs()) return
        listen()
        put(received)
        hasArrived.value = true
      },
    )
    if (own !== newest) return undefined
    stopWaiting()
    const isAwaited = writing.value
    writing.value = false
    const result: { done: StreamEvent } | { failure: string } =
      'failure' in outcome || received.trim() ? outcome : { failure: '' }
    if (!('failure' in result)) return result
    if (isOurs() && former.value.trim()) put(former.value)
    return isAwaited ? result : undefined
  }

  return { writing, hasArrived, lasting, write }
}

export type LiveText = ReturnType<typeof useLiveText>
