import { api } from '@/api'
import { incompleteResultText } from '@/api/failure-keywords'
import type { ChapterAnalysisRequest, ChapterTextRequest } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'

/**
 * Lets AI write or analyse a chapter. `onText` receives the text piece by piece. Resolves with the last event of the
 * stream, wrapped in a reply because `sendPaidRequest` expects one.
 */
export async function runAiOnChapter(
  chapterRequest: ChapterTextRequest | ChapterAnalysisRequest,
  paidRequest: PaidRequest,
  onText?: (piece: string) => void,
): Promise<ApiReply<StreamEvent>> {
  let lastEvent: StreamEvent | undefined
  let reason = ''
  paidRequest.markSent()
  await api
    .generateContentStream(
      chapterRequest,
      onText,
      (_text, _wordCount, _characters, _foreshadows, _plotLines, event) => void (lastEvent = event),
      (text) => void (reason ||= text),
    )
    .catch((failure) => {
      throw createApiError({ ...failure, message: reason })
    })
  // Like after a gateway timeout, the service may still finish the text and charge credits for it.
  if (!lastEvent) throw createApiError({ message: reason || incompleteResultText, response: { status: 504 } })
  return { code: 200, data: lastEvent }
}
