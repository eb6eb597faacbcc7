import type { OpenCall } from '../core/call.ts'
import { timeText } from '../core/times.ts'
import type { HelpTerms, PostRow, ReplyRow } from './rows.ts'

/** What the platform keeps of a bounty, in hundredths of a percent. */
export const helpFee = 1000

/** 啾币 with as many places as they need. */
export const afterFee = (gross: number, fee_bps: number) =>
  Number(((gross * (10_000 - fee_bps)) / 10_000).toFixed(4))

/** Only an answer of somebody else that says something can become the best one. */
export const isQualified = ({ author_id }: PostRow, { parent_id, user_id, body }: ReplyRow) =>
  !parent_id && user_id !== author_id && [...body].length >= 10

export function helpOf({ user }: OpenCall, { author_id }: PostRow, terms: HelpTerms) {
  const { state, gross, fee_bps, response_deadline, challenge_deadline, decision_note, proposed_reply } =
    terms
  const isOwner = author_id === user?.id
  return {
    state,
    gross,
    net: afterFee(gross, fee_bps),
    response_deadline,
    challenge_deadline,
    decision_note,
    proposed_reply,
    can_answer: state === 'open' && !isOwner && response_deadline > timeText(),
    can_select: state === 'selection' && isOwner,
  }
}
