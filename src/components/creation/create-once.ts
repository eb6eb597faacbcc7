import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { accepted, listIn } from '@/api/replies'

/**
 * Creates a work. One whose creation was not answered may exist all the same: before it is sent again, it is looked
 * for among the works that were not there before. Without knowing those it is simply sent.
 */
export function createOnce(worksBefore: () => Novel[] | null) {
  let unanswered = ''
  let before: Novel[] | null = null

  async function findCreated(title: string) {
    const reply = await api.getNovels()
    if (!accepted(reply)) throw reply
    const known = before?.map(({ id }) => String(id))
    return listIn<Novel>(reply.data).find((work) => work.title === title && !known?.includes(String(work.id)))
  }

  return async (work: { title: string }): Promise<ApiReply> => {
    const sent = JSON.stringify(work)
    if (sent !== unanswered) before = worksBefore()
    else if (before) {
      const created = await findCreated(work.title.trim())
      if (created) return { code: 200, data: created }
    }
    unanswered = sent
    const reply = await api.createNovel(work)
    unanswered = ''
    return reply
  }
}
