import type { StreamEvent } from '@/api/streams/stream-events'
import { runStream } from './run-stream'
import type { StreamCallbacks } from './stream-fetcher'

/** Tells the events of a story as those of any other text. Its stream may end without its last event once it has brought text. */
function inUsualEvents({ onChunk, onComplete, onError }: StreamCallbacks): StreamCallbacks {
  let hasText = false
  let ai_evaluation = ''
  const finish = (last: StreamEvent) => onChunk?.({ ...last, ai_evaluation, done: true })
  return {
    onChunk({ chunk, ...event }) {
      if (chunk) hasText = true
      onChunk?.({ ...event, content: chunk, done: false })
      ai_evaluation = event.ai_evaluation || ai_evaluation
      if (event.status === 'completed') finish(event)
    },
    onComplete: () => (hasText ? finish({}) : onComplete?.()),
    onError,
  }
}

/** One run that writes a whole story; see `runStream`. The final event also holds what the service thinks of it. */
export const runStoryStream = (
  start: (callbacks: StreamCallbacks) => void,
  onText: (piece: string) => void,
  options?: Parameters<typeof runStream>[2],
) => runStream((callbacks) => start(inUsualEvents(callbacks)), onText, options)
