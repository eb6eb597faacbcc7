import type { Id } from '@/api/records/reply'
import { isSameId, listOrEmpty } from '@/api/replies'
import type { WritingPost, WritingReply } from '../../records'

/** On what a request for help has been agreed, and how far it is. */
export interface HelpTerms {
  state: string
  /** In 啾币, like `net`, which is what the best answer receives. */
  gross?: number | string
  net?: number | string
  /** Moments in Beijing. */
  response_deadline?: string
  challenge_deadline?: string
  decision_note?: string
  /** The best answer, or the one that is to be it; 0: none. */
  proposed_reply?: Id
  /** What its reader may do. */
  can_answer?: boolean
  can_select?: boolean
}

export interface HelpReply extends WritingReply {
  /** It can become the best answer. */
  qualified?: number
}

export interface HelpPost extends WritingPost {
  help_state?: string
  replies?: HelpReply[]
}

/** One that is opened. */
export type HelpRequest = HelpPost & { help: HelpTerms }

export const helpFilters = [
  { key: 'all', label: '全部' },
  { key: 'open', label: '征答中' },
  { key: 'bounty', label: '有赏金' },
  { key: 'free', label: '免费求助' },
  { key: 'closed', label: '已完成' },
]

const states: Record<string, string> = {
  open: '征答中',
  selection: '待评选',
  review: '待平台代选',
  proposed: '拟选最佳',
  disputed: '平台复核中',
  paid: '已完成',
  closed: '已关闭',
}
export const helpState = (state: string) => states[state] ?? '处理中'

export const hasBounty = (amount: unknown) => Number(amount) > 0

/** The service has found no answer that is worth the bounty. */
export const helpRefundProposed = ({ state, gross, proposed_reply }: HelpTerms) =>
  state === 'proposed' && hasBounty(gross) && !Number(proposed_reply)

/** Somebody receives the bounty, or has received it. */
export const helpHasReward = (terms: HelpTerms) =>
  hasBounty(terms.gross) && terms.state !== 'closed' && !helpRefundProposed(terms)

export const canAnswerHelp = ({ help, owner }: HelpRequest) => Boolean(help.can_answer) && !owner

const badges: Record<string, string> = { proposed: '拟选最佳', paid: '最佳回答' }
/** What an answer has been found to be; mostly nothing. */
export const badgeOf = ({ state, proposed_reply }: HelpTerms, { id }: HelpReply) =>
  isSameId(id, proposed_reply) ? badges[state] : undefined

/** A detail holds no more replies than these. */
const mostReplies = 100
/** Without what has been said to the answers. */
export function helpAnswerCount(listed?: HelpReply[]): string {
  const replies = listOrEmpty(listed)
  const count = replies.filter(({ parent_id }) => !Number(parent_id)).length
  return `${count}${replies.length === mostReplies ? '+' : ''}`
}
