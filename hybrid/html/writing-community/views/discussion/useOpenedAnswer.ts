import { shallowRef } from 'vue'
import type { ApiError, Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import type { PageQuery } from '@/platform/address'
import { writingV2Request } from '../../request'
import type { AnswerPage, DiscussionTopic } from './records'

/** The answer that the query names, by itself or by a comment below it. */
export function useOpenedAnswer(query: PageQuery) {
  const opened = shallowRef<AnswerPage>()
  /** Stays in sight while another answer is on its way. */
  const topic = shallowRef<DiscussionTopic>()
  const failure = shallowRef<ApiError>()
  const newest = useNewestRequest()

  async function ask() {
    const { post: id, answer, reply, sort = 'hot' } = query
    const page = await writingV2Request<AnswerPage>('discussion_answer', { id, answer, reply, sort })
    if (!page?.answer?.answer_id) throw new Error('没有找到这个回答')
    return page
  }

  async function load() {
    failure.value = undefined
    try {
      const page = await newest(ask())
      if (!page) return
      opened.value = page
      topic.value = page.topic
    } catch (error) {
      failure.value = error as ApiError
    }
  }

  function step(answer: Id) {
    query.answer = String(answer)
    delete query.reply
    opened.value = undefined
    return load()
  }

  return { opened, topic, failure, ask, load, step }
}
