import { shallowRef } from 'vue'
import type { ApiError, Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import type { PageQuery } from '@/platform/address'
import { writingV2Request } from '../../request'
import type { AnswerPage, DiscussionTopic } from './records'

/** Loads the answer that the page shows. The query contains its id, or the id of a comment below it. */
export function useOpenedAnswer(query: PageQuery) {
  const answerPage = shallowRef<AnswerPage>()
  /** The topic of the answer. It stays visible while another answer to it is loading. */
  const topic = shallowRef<DiscussionTopic>()
  const failure = shallowRef<ApiError>()
  const newest = useNewestRequest()

  async function fetchAnswer() {
    const { post: id, answer, reply, sort = 'hot' } = query
    const page = await writingV2Request<AnswerPage>('discussion_answer', { id, answer, reply, sort })
    if (!page?.answer?.answer_id) throw new Error('没有找到这个回答')
    return page
  }

  async function load() {
    failure.value = undefined
    try {
      const page = await newest(fetchAnswer())
      if (!page) return
      answerPage.value = page
      topic.value = page.topic
    } catch (error) {
      failure.value = error as ApiError
    }
  }

  function switchTo(answer: Id) {
    query.answer = String(answer)
    delete query.reply
    answerPage.value = undefined
    return load()
  }

  return { answerPage, topic, failure, fetchAnswer, load, switchTo }
}
