import type { Histories } from '@/components/feed/lists/histories'
import { writingFrontHistory } from '@/view-modules/feed/front-history'
import { createRefreshHistory } from '@/view-modules/feed/refresh-history'

const mostLeads = 12

/** What the reader has seen outlives the page: the website leaves it for every post. */
function historyOf<Cursor>(source: string) {
  const leads = (visible?: string[]) => writingFrontHistory(`${source}:leaders`, visible, mostLeads)
  return {
    ...createRefreshHistory<Cursor>(),
    rememberSeen: (ids: string[]) => void writingFrontHistory(source, ids),
    rememberLead: (id?: string) => void leads(id === undefined ? [] : [id]),
    refreshParams: (seed: string) => ({
      refresh_seed: seed,
      refresh_seen: writingFrontHistory(source),
      refresh_leads: leads(),
    }),
  }
}

export const frontHistories = (): Histories => ({
  articles: historyOf('articles'),
  topics: historyOf('topics'),
  circle: historyOf('circle'),
})
