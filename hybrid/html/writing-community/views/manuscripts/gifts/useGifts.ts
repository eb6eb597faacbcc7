import { ref, shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { writingV2Request } from '../../../request'
import { requireLogin } from '../../../session'
import type { Gift, Manuscript, VoteSide } from '../manuscript'
import { newRequestKey } from './request-key'
import { setPendingGift, pendingGift, type GiftRequest } from './pending-gifts'

/**
 * If the service's reply to a gift was lost, the reader can send the gift again. When this second attempt fails with
 * one of these codes, such as 401 (the login has expired), the service may still have accepted the first one.
 */
const undecidedCodes = [401, 408, 429]
const isRefusal = ({ code }: ApiError) =>
  Number(code) >= 400 && Number(code) < 500 && !undecidedCodes.includes(Number(code))

interface GiftOptions {
  post: () => Manuscript | undefined
  showMessage: (text: string) => void
  onSent: (gift: Gift) => void
  /** Called with the service's reason when it has refused the gift. Not called if the reply was lost. */
  onRefused: (reason: string) => void
}

/**
 * Lets the reader choose a gift and sends it. The points of a gift count as votes for 值得封神 or for 建议重写, so the reader
 * first chooses one of these sides and then one of its gifts.
 */
export function useGifts({ post, showMessage, onSent, onRefused }: GiftOptions) {
  const chosenSide = ref<VoteSide>(1)
  const chosenGift = shallowRef<GiftRequest>()
  const sending = ref(false)

  const clearChoice = () => void (chosenGift.value = undefined)
  function selectGiftSide(next: VoteSide) {
    if (sending.value || next === chosenSide.value) return
    chosenSide.value = next
    clearChoice()
    showMessage('')
  }
  function selectGift(key: string, gift: Gift) {
    const { id } = post() ?? {}
    if (sending.value || !id) return
    chosenGift.value = pendingGift(id, key) ?? { key, gift }
    showMessage('')
  }

  /** Returns an error message; undefined if the gift was accepted. */
  async function sendRequest({ id }: Manuscript, request: GiftRequest): Promise<string | undefined> {
    const { key, gift, request_key } = request
    const [, , price, points] = gift
    setPendingGift(id, key, request)
    try {
      await writingV2Request('gift', {}, { post_id: id, gift_key: key, request_key, price, points })
    } catch (error) {
      const failure = error as ApiError
      if (!isRefusal(failure)) return '暂未确认礼物是否送达，重试不会重复扣费'
      setPendingGift(id, key)
      chosenGift.value = { key, gift }
      onRefused(failure.message!)
      return failure.message
    }
    setPendingGift(id, key)
  }

  async function sendGift() {
    const target = post()
    if (!target || !chosenGift.value || sending.value || !requireLogin(showMessage)) return
    sending.value = true
    showMessage('')
    const request = { request_key: newRequestKey(), ...chosenGift.value }
    chosenGift.value = request
    const reason = await sendRequest(target, request)
    sending.value = false
    if (reason) return showMessage(reason)
    clearChoice()
    onSent(request.gift)
  }

  return { chosenSide, chosenGift, sending, clearChoice, selectGiftSide, selectGift, sendGift }
}
