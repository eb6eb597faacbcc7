import { ok, Refusal, type Call } from '../core/call.ts'
import { changeCredits } from '../money/money.ts'

type BilledAction = 'split' | 'shot'
const prices: Record<BilledAction, number> = { split: 3000, shot: 1000 }
const titles: Record<BilledAction, string> = { split: '漫画分镜', shot: '漫画镜头' }

const billedActionOf = (action: unknown): BilledAction => (action === 'split' ? 'split' : 'shot')
const freeUsesOf = ({ store, user }: Call) => (store.freeComicWork[user.id] ??= { split: 1, shot: 3 })

function quote(call: Call, action: BilledAction) {
  const free = freeUsesOf(call)
  return {
    action,
    quantity: 1,
    total_cost: prices[action],
    word_balance: call.user.word_count,
    free_split_remaining: free.split,
    free_shots_remaining: free.shot,
    can_use_free: free[action] > 0,
  }
}

/**
 * Charges the credits for work whose price the user has accepted, or uses up a free attempt. Returns a token that pays
 * for one request.
 */
export function confirmBilling(call: Call) {
  const { store, user, body } = call
  const action = billedActionOf(body.action)
  const quantity = Math.max(1, Number(body.quantity) || 1)
  const free = freeUsesOf(call)
  const words = body.use_free ? 0 : prices[action] * quantity
  if (body.use_free && free[action] < quantity) throw new Refusal('免费机会已用完，请重新确认')
  if (user.word_count < words) throw new Refusal('字包余额不足，请先充值', 402)
  if (body.use_free) free[action] -= quantity
  changeCredits(store, user, -words, titles[action])
  const token = crypto.randomUUID()
  store.comicConsents[token] = { user_id: user.id, action, quantity, words }
  return ok({ token })
}

/**
 * Handles a request for work that costs credits. Without a billing token, the reply only contains the price. Users
 * who accept the price get a token from `confirmBilling`. The same request with this token starts the work.
 *
 * `prepare` refuses requests that cannot be fulfilled, before users are asked to pay for them. It returns the
 * function that starts the work.
 */
export function withBilling(call: Call, action: BilledAction, prepare: () => (words: number) => unknown) {
  const start = prepare()
  const token = String(call.body.billing_token ?? '')
  if (!token) return ok({ need_billing_confirm: true, billing: quote(call, action) })
  const consent = call.store.comicConsents[token]
  if (consent?.user_id !== call.user.id || consent.action !== action || consent.quantity !== 1)
    throw new Refusal('计费确认已失效，请重新确认', 409)
  delete call.store.comicConsents[token]
  return ok(start(consent.words))
}
