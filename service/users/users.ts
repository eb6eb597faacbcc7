import { picture } from '../core/pictures.ts'
import { timeText } from '../core/times.ts'
import type { UserRow } from './rows.ts'

/** Creates a user without an id. `values` replaces the defaults of a new account. */
export const newUser = (
  username: string,
  phone: string,
  password: string,
  values: Partial<UserRow> = {},
): Omit<UserRow, 'id'> => ({
  username,
  phone,
  password,
  avatar: picture(200, 200, '墨'),
  bio: '',
  is_vip: 0,
  vip_expire_time: '',
  word_count: 0,
  balance: '0.00',
  invite_code: `QM${phone.slice(-6)}`,
  register_days: 0,
  following_count: 0,
  followers_count: 0,
  total_likes_received: 0,
  name_changes: 0,
  ...values,
})

/** Adds days of membership to the user. They begin when the present membership ends, or now if there is none. */
export function extendMembership(user: UserRow, days: number) {
  if (!days) return
  const end = Date.parse(`${user.vip_expire_time?.replace(' ', 'T')}+08:00`) || 0
  user.is_vip = 1
  user.vip_expire_time = timeText(Math.max(end, Date.now()) + days * 86_400_000)
}
