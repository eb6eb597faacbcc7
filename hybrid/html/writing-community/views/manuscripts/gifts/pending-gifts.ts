import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'
import type { Gift } from '../manuscript'

/** A gift as it was offered. With the same key the service takes it once, however often it is sent. */
export interface Offer {
  key: string
  gift: Gift
  request_key?: string
}
type Offers = Record<string, Offer>

/** What the device had no room for, as long as the app runs. */
const kept = new Map<string, Offers>()
const storageKey = () => `writing-gifts-unconfirmed:${session.userId}`
const offersOfUser = (): Offers => kept.get(storageKey()) ?? (getStorage(storageKey()) || {})
const nameOf = (post: unknown, gift: string) => `${post}:${gift}`

/** What was sent to a manuscript without an answer: it may have arrived, and been paid for. */
export const unconfirmedOffer = (post: unknown, gift: string): Offer | undefined =>
  offersOfUser()[nameOf(post, gift)]

/** Without an offer, the service has taken or refused it. */
export function noteOffer(post: unknown, gift: string, offer?: Offer) {
  const offers = { ...offersOfUser() }
  if (offer) offers[nameOf(post, gift)] = offer
  else delete offers[nameOf(post, gift)]
  try {
    setStorage(storageKey(), offers)
    kept.delete(storageKey())
  } catch {
    kept.set(storageKey(), offers)
  }
}
