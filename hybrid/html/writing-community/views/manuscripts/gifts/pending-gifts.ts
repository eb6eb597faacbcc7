import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'
import type { Gift } from '../manuscript'

/**
 * A gift that the reader wants to send. `request_key` is set when it is sent: the service charges requests with the
 * same key only once.
 */
export interface GiftRequest {
  /** The key of the gift in `gift_catalog`, the service's list of gifts. */
  key: string
  /** The gift with the price that the reader has seen. The service may have changed the price since. */
  gift: Gift
  request_key?: string
}
type PendingGifts = Record<string, GiftRequest>

/**
 * Gifts that were sent but not confirmed by the service, if the device is too full to store them. They are lost when
 * the writing community is closed.
 */
const unstoredGifts = new Map<string, PendingGifts>()
const storageKey = () => `writing-gifts-unconfirmed:${session.userId}`
const pendingGifts = (): PendingGifts => unstoredGifts.get(storageKey()) ?? (getStorage(storageKey()) || {})
const keyOf = (postId: unknown, giftKey: string) => `${postId}:${giftKey}`

/**
 * Returns the gift if the reply to its last request was lost. The service may have charged that request, so a retry
 * has to use the same `request_key`.
 */
export const pendingGift = (postId: unknown, giftKey: string): GiftRequest | undefined =>
  pendingGifts()[keyOf(postId, giftKey)]

/**
 * Stores a gift until the service has accepted or refused it. Call this without `request` to delete the stored gift.
 */
export function setPendingGift(postId: unknown, giftKey: string, request?: GiftRequest) {
  const gifts = { ...pendingGifts() }
  if (request) gifts[keyOf(postId, giftKey)] = request
  else delete gifts[keyOf(postId, giftKey)]
  try {
    setStorage(storageKey(), gifts)
    unstoredGifts.delete(storageKey())
  } catch {
    unstoredGifts.set(storageKey(), gifts)
  }
}
