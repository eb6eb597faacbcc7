import { Refusal, type Call, type OpenCall, type Store } from '../core/call.ts'
import { daysAgo, timeText } from '../core/times.ts'
import { changeChirps } from '../money/money.ts'
import type { HelpTerms, PostRow, ReplyRow } from './rows.ts'

/**
 * Returns what is left of an amount of 啾币 (coins for gifts) after the platform's fee. `fee_bps` is the fee in
 * hundredths of a percent.
 */
export const afterFee = (gross: number, fee_bps: number) =>
  Number(((gross * (10_000 - fee_bps)) / 10_000).toFixed(4))

/**
 * Returns whether a reply can be chosen as the best answer. Comments, answers by the asker, and answers with fewer
 * than ten characters cannot be chosen.
 */
export const isQualified = ({ author_id }: PostRow, { parent_id, user_id, body }: ReplyRow) =>
  !parent_id && user_id !== author_id && [...body].length >= 10

const isOpen = ({ state, response_deadline }: HelpTerms) => state === 'open' && response_deadline > timeText()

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
    can_answer: isOpen(terms) && !isOwner,
    can_select: state === 'selection' && isOwner,
  }
}

export function checkAnswerable({ user }: Call, { author_id, help }: PostRow) {
  if (author_id === user.id) throw new Refusal('不能回答自己的求助', 403)
  if (!help || !isOpen(help)) throw new Refusal('征答已截止', 409)
}

/**
 * Applies deadlines that have passed: ends the time for answers, or pays or returns the bounty. Called whenever the
 * post is loaded, because the service has no timer.
 */
export function updateHelpState(store: Store, { title, author_id, help }: PostRow) {
  if (!help) return
  const now = timeText()
  if (help.state === 'open' && help.response_deadline <= now) help.state = 'selection'
  if (help.state !== 'proposed' || help.challenge_deadline > now) return
  const bestReply = store.postReplies[help.proposed_reply]
  help.state = bestReply ? 'paid' : 'closed'
  const { gross, fee_bps } = help
  const asker = store.users[author_id]
  if (!gross || !asker) return
  if (!bestReply)
    return changeChirps(store, asker, `求助「${title}」的悬赏金退回`, { available: gross, frozen: -gross })
  changeChirps(store, asker, `求助「${title}」选出最佳回答，支付悬赏金`, { frozen: -gross })
  changeChirps(store, store.users[bestReply.user_id], `求助「${title}」的最佳回答，获得悬赏金`, {
    available: afterFee(gross, fee_bps),
  })
}

export function choose({ store, user, body }: Call, post: PostRow) {
  const reply = store.postReplies[body.reply_id]
  if (post.author_id !== user.id || post.help?.state !== 'selection') throw new Refusal('现在不能评选', 409)
  if (reply?.post_id !== post.id || !isQualified(post, reply)) throw new Refusal('这个回答不能选为最佳')
  Object.assign(post.help, { state: 'proposed', proposed_reply: reply.id, challenge_deadline: daysAgo(-2) })
}

export function challenge(post: PostRow) {
  if (post.help?.state !== 'proposed') throw new Refusal('异议期已经结束', 409)
  post.help.state = 'disputed'
}
