import { shallowRef } from 'vue'
import type { ApiError, Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import type { PageQuery } from '@/platform/address'
import { writingV2Request } from '../../request'
import type { AnswerDetails, DiscussionTopic } from './records'

/** Loads the answer that the page shows. The query contains its id, or the id of a comment below it. */
export function useOpenedAnswer(query: PageQuery) {
  const answerDetails = shallowRef<AnswerDetails>()
  /** The topic of the answer. It stays visible while another answer to it is loading. */
  const topic = shallowRef<DiscussionTopic>()
  const failure = shallowRef<ApiError>()
  const ifNewest = useNewestRequest()

  async function fetchAnswer() {
    const { post: id, answer, reply, sort = 'hot' } = query
    const details = await writingV2Request<AnswerDetails>('discussion_answer', { id, answer, reply, sort })
    if (!details?.answer?.answer_id) throw new Error('没有找到这个回答')
    return details
  }

  async function load() {
    failure.value = undefined
    try {
      const details = await ifNewest(fetchAnswer())
      if (!details) return
      answerDetails.value = details
      topic.value = details.topic
    } catch (error) {
      failure.value = error as ApiError
    }
  }

  function switchTo(answer: Id) {
    query.answer = String(answer)
    delete query.reply
    answerDetails.value = undefined
    return load()
  }

  return { answerDetails, topic, failure, fetchAnswer, load, switchTo }
}
