import type { GuguPoints } from '@/api/records/gugu'

/** In words, of an adventure that names no price. */
export const DEFAULT_PLAY_COST = 10_000

/** Until the service has told what a user has collected. */
export const noPoints = (): GuguPoints => ({
  total: 0,
  today_total: 0,
  daily_total_cap: 30,
  today_chat: 0,
  today_comic: 0,
  today_portrait: 0,
  today_comment: 0,
  today_share: 0,
  first: { like: false, favorite: false, comment: false, share: false },
  tasks: [],
})
