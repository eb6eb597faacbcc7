import { picture } from './pictures.ts'
import type { UserRow } from './store.ts'

/** A user on the first day, with what is known of them so far. */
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
