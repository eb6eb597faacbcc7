import { ref, shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { writingV2Request } from '../../../request'
import { requireLogin } from '../../../session'
import type { Gift, Manuscript, Side } from '../manuscript'
import { newRequestKey } from './request-key'
import { noteOffer, unconfirmedOffer, type Offer } from './unconfirmed'

/** Said before anybody has looked at the request: an earlier one with the same key may have been taken. */
const undecided = [401, 408, 429]
const isRefusal = ({ code }: ApiError) =>
  Number(code) >= 400 && Number(code) < 500 && !undecided.includes(Number(code))

interface GiftOptions {
  post: () => Manuscript | undefined
  tell: (text: string) => void
  /** The service has taken it. */
  onSent: (gift: Gift) => void
  /** It has not, for a reason of its own. */
  onRefused: (reason: string) => void
}

/** One gift is chosen from one side of the shelf, and sent. */
export function useGifts({ post, tell, onSent, onRefused }: GiftOptions) {
  const side = ref<Side>(1)
  const chosen = shallowRef<Offer>()
  const sending = ref(false)

  const clearChoice = () => void (chosen.value = undefined)
  function selectGiftSide(next: Side) {
    if (sending.value || next === side.value) return
    side.value = next
    clearChoice()
    tell('')
  }
  function selectGift(key: string, gift: Gift) {
    const { id } = post() ?? {}
    if (sending.value || !id) return
    chosen.value = unconfirmedOffer(id, key) ?? { key, gift }
    tell('')
  }

  /** Why it is not there; nothing when it is. */
  async function deliver({ id }: Manuscript, offer: Offer): Promise<string | undefined> {
    const { key, gift, request_key } = offer
    const [, , price, points] = gift
    noteOffer(id, key, offer)
    try {
      await writingV2Request('gift', {}, { post_id: id, gift_key: key, request_key, price, points })
    } catch (error) {
      const failure = error as ApiError
      if (!isRefusal(failure)) return '暂未确认礼物是否送达，重试不会重复扣费'
      noteOffer(id, key)
      chosen.value = { key, gift }
      onRefused(failure.message!)
      return failure.message
    }
    noteOffer(id, key)
  }

  async function sendGift() {
    const target = post()
    if (!target || !chosen.value || sending.value || !requireLogin(tell)) return
    sending.value = true
    tell('')
    const offer = { request_key: newRequestKey(), ...chosen.value }
    chosen.value = offer
    const reason = await deliver(target, offer)
    sending.value = false
    if (reason) return tell(reason)
    clearChoice()
    onSent(offer.gift)
  }

  return { side, chosen, sending, clearChoice, selectGiftSide, selectGift, sendGift }
}
