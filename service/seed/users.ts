/*
 * Creates five demo accounts by laying each user's own values over the defaults of newUser. The
 * first two are filled in richly, while the others keep defaults such as an empty bio and zero
 * credits.
 */
import { picture } from '../pictures.ts'
import { tableOf } from '../rows.ts'
import type { UserRow } from '../store.ts'
import { daysAgo } from '../times.ts'
import { newUser } from '../users.ts'

/**
 * The caller's values are spread last, so they win over the avatar and invite code made here. Id 1
 * yields the code QM0001.
 */
const user = (id: number, username: string, phone: string, values: Partial<UserRow>): UserRow => ({
  ...newUser(username, phone, 'quillmere', {
    avatar: picture(200, 200, username.slice(0, 1)),
    invite_code: `QM${String(id).padStart(4, '0')}`,
    ...values,
  }),
  id,
})

export const seedUsers = () =>
  tableOf([
    user(1, '沈听澜', '13800000000', {
      bio: '白天画图纸，夜里写故事。',
      is_vip: 1,
      vip_expire_time: daysAgo(-120),
      word_count: 186_500,
      balance: '326.80',
      register_days: 412,
      following_count: 36,
      followers_count: 1280,
      total_likes_received: 5342,
    }),
    user(2, '青梧', '13900000000', {
      bio: '写短篇，也写没写完的长篇。',
      word_count: 12_000,
      balance: '18.00',
      register_days: 37,
      following_count: 12,
      followers_count: 46,
      total_likes_received: 208,
    }),
    user(3, '老周讲故事', '13700000003', { register_days: 800, followers_count: 9120 }),
    user(4, '南柯一页', '13700000004', { register_days: 260, followers_count: 640 }),
    user(5, '用户_13700000005', '13700000005', { register_days: 3 }),
  ])
