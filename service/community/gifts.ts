/*
 * Charges the sender of a gift, adds its points to one side of the manuscript and credits the
 * author with the rest after the fee.
 */
import { Refusal, type Call } from '../core/call.ts'
import { changeChirps, chirpsOf } from '../money/money.ts'
import { afterFee } from './help.ts'
import type { PostRow } from './rows.ts'

/** The platform's share of a gift, in hundredths of a percent. */
const giftFeeBps = 1500

/** Sends a gift to a manuscript. A repeated request with the same `request_key` is not charged again. */
export function sendGift({ store, user, body }: Call, post: PostRow) {
  const { gift_key, request_key, price, points } = body
  if (!/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/.test(String(request_key))) throw new Refusal('请求标识无效')
  const giftRecord = `${user.id}:${post.id}:${gift_key}`
  const recordedGift = store.sentGifts[request_key]
  // Checked before the price, so a repetition succeeds even if the gift's price has changed since.
  if (recordedGift === giftRecord) return
  if (recordedGift) throw new Refusal('请求标识已被使用', 409)

  if (!post.judged) throw new Refusal('只能给稿件送礼')
  if (post.author_id === user.id) throw new Refusal('不能给自己的稿件送礼', 403)
  const [name, side, cost, worth] = store.gifts[gift_key] ?? []
  if (!name || !side || !cost || !worth) throw new Refusal('该礼物暂不可用', 404)
  if (cost !== Number(price) || worth !== Number(points))
    throw new Refusal('礼物配置已更新，请刷新后重新确认', 409)
  if (cost > chirpsOf(store, user).available) throw new Refusal('啾币余额不足')

  // All refusals come before this line, so a failed attempt leaves the key unused and changes no
  // balance.
  store.sentGifts[request_key] = giftRecord
  post.judged.gift_points[side] += worth
  changeChirps(store, user, `送出礼物「${name}」`, { available: -cost })
  // For a gift of 10 coins the author receives 8.5. If the author no longer exists, the sender is
  // charged all the same.
  const author = store.users[post.author_id]
  if (author)
    changeChirps(store, author, `稿件《${post.title}》收到礼物「${name}」`, {
      available: afterFee(cost, giftFeeBps),
    })
}
