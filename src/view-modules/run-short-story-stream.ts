import type { StreamEvent } from '@/api/streams/stream-events'
import { runStream } from './run-stream'
import type { StreamCallbacks } from './stream-fetcher'

/**
 * Converts the events of a story stream into those of the other text streams. A story whose text has arrived counts
 * as complete, even if the last event is missing. The service may then still be writing, so `isCutOff` tells
 * `runStream` to keep the paid request pending.
 */
function withUsualEvents({ onChunk, onComplete, onError }: StreamCallbacks): StreamCallbacks {
  let hasText = false
  let ai_evaluation = ''
  const sendFinalEvent = (last: StreamEvent) => onChunk?.({ ...last, ai_evaluation, done: true })
  function handleStoryStreamEvent({ chunk, ...event }: StreamEvent) {
    if (chunk) hasText = true
    onChunk?.({ ...event, content: chunk, done: false })
    ai_evaluation = event.ai_evaluation || ai_evaluation
    if (event.status === 'completed') sendFinalEvent(event)
  }
  const finishStoryRun = () => (hasText ? sendFinalEvent({ isCutOff: true }) : onComplete?.())
  return { onChunk: handleStoryStreamEvent, onComplete: finishStoryRun, onError }
}

/**
 * Runs the stream of a short story with `runStream`. The final event also contains `ai_evaluation`, the service's
 * review of the story.
 */
export const runStoryStream = (
  start: (callbacks: StreamCallbacks) => void,
  onText: (piece: string) => void,
  options?: Parameters<typeof runStream>[2],
) => runStream((callbacks) => start(withUsualEvents(callbacks)), onText, options)
