import type { GuguPoints } from '@/api/records/gugu'

/** The price in credits of an adventure for which the service sends no price. */
export const DEFAULT_PLAY_COST = 10_000

/**
 * The 咕咕值 (points that the user collects with a character) of a user who has none yet. Also used until the service
 * has sent the real values.
 */
export const emptyPoints = (): GuguPoints => ({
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
