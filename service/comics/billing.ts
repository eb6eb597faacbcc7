import { ok, Refusal, type Call } from '../core/call.ts'
import { changeWords } from '../money/money.ts'

type Work = 'split' | 'shot'
const prices: Record<Work, number> = { split: 3000, shot: 1000 }
const titles: Record<Work, string> = { split: '漫画分镜', shot: '漫画镜头' }

const workOf = (action: unknown): Work => (action === 'split' ? 'split' : 'shot')
const freeOf = ({ store, user }: Call) => (store.freeComicWork[user.id] ??= { split: 1, shot: 3 })

function quote(call: Call, action: Work) {
  const free = freeOf(call)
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

/** Takes the words, or one of the free chances, and gives a token that stands for them. */
export function consent(call: Call) {
  const { store, user, body } = call
  const action = workOf(body.action)
  const quantity = Math.max(1, Number(body.quantity) || 1)
  const free = freeOf(call)
  const words = body.use_free ? 0 : prices[action] * quantity
  if (body.use_free && free[action] < quantity) throw new Refusal('免费机会已用完，请重新确认')
  if (user.word_count < words) throw new Refusal('字包余额不足，请先充值', 402)
  if (body.use_free) free[action] -= quantity
  changeWords(store, user, -words, titles[action])
  const token = crypto.randomUUID()
  store.comicConsents[token] = { user_id: user.id, action, quantity, words }
  return ok({ token })
}

/**
 * Asks for the price first. What comes with a token is ordered, once: `check` says whether it can be, before anybody is
 * asked to pay, and gives back how it is done.
 */
export function billed(call: Call, action: Work, check: () => (words: number) => unknown) {
  const order = check()
  const token = String(call.body.billing_token ?? '')
  if (!token) return ok({ need_billing_confirm: true, billing: quote(call, action) })
  const paid = call.store.comicConsents[token]
  if (paid?.user_id !== call.user.id || paid.action !== action || paid.quantity !== 1)
    throw new Refusal('计费确认已失效，请重新确认', 409)
  delete call.store.comicConsents[token]
  return ok(order(paid.words))
}
