import type { Id } from '@/api/records/reply'
import { isSameId, listOrEmpty } from '@/api/replies'
import type { WritingPost, PostComment } from '../../records'

/** The bounty and the deadlines of a request for help, and how far it has got. */
export interface HelpTerms {
  state: string
  /** The bounty in 啾币 (coins for gifts and bounties). The author of the best answer receives `net`, which is less. */
  gross?: number | string
  net?: number | string
  /** In Beijing time, like `challenge_deadline`. */
  response_deadline?: string
  challenge_deadline?: string
  decision_note?: string
  /**
   * The id of the best answer; 0 if there is none. In the state `proposed`, users can still object to this choice.
   */
  proposed_reply?: Id
  can_answer?: boolean
  can_select?: boolean
}

export interface HelpReply extends PostComment {
  /** 1 if the answer can be chosen as the best one. */
  qualified?: number
}

export interface HelpPost extends WritingPost {
  help_state?: string
  replies?: HelpReply[]
}

/**
 * A request for help that the user has opened. Requests in lists have the type `HelpPost`, without the field `help`.
 */
export type HelpPostDetail = HelpPost & { help: HelpTerms }

export const helpFilters = [
  { key: 'all', label: '全部' },
  { key: 'open', label: '征答中' },
  { key: 'bounty', label: '有赏金' },
  { key: 'free', label: '免费求助' },
  { key: 'closed', label: '已完成' },
]

const stateLabels: Record<string, string> = {
  open: '征答中',
  selection: '待评选',
  review: '待平台代选',
  proposed: '拟选最佳',
  disputed: '平台复核中',
  paid: '已完成',
  closed: '已关闭',
}
export const helpState = (state: string) => stateLabels[state] ?? '处理中'

export const hasBounty = (amount: unknown) => Number(amount) > 0

/** Whether the platform plans to pay the bounty back, because no answer was proposed as the best one. */
export const helpRefundProposed = ({ state, gross, proposed_reply }: HelpTerms) =>
  state === 'proposed' && hasBounty(gross) && !Number(proposed_reply)

/** Whether there is a bounty that the author of the best answer has received or can still receive. */
export const helpHasReward = (terms: HelpTerms) =>
  hasBounty(terms.gross) && terms.state !== 'closed' && !helpRefundProposed(terms)

export const canAnswerHelp = ({ help, owner }: HelpPostDetail) => Boolean(help.can_answer) && !owner

const badges: Record<string, string> = { proposed: '拟选最佳', paid: '最佳回答' }
/** Returns the badge of the best answer, and undefined for all other answers and comments. */
export const badgeOf = ({ state, proposed_reply }: HelpTerms, { id }: HelpReply) =>
  isSameId(id, proposed_reply) ? badges[state] : undefined

/**
 * The service sends at most 100 answers and comments for a request for help. If it has sent 100, there may be more,
 * so a "+" is shown after the number of answers.
 */
const maxReplies = 100
/** Counts the answers to a request for help, but not the comments on these answers. */
export function helpAnswerCount(listed?: HelpReply[]): string {
  const replies = listOrEmpty(listed)
  const count = replies.filter(({ parent_id }) => !Number(parent_id)).length
  return `${count}${replies.length === maxReplies ? '+' : ''}`
}
