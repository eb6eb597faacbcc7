import { expect, it } from 'vitest'
import { formatDate } from '@/shell/formatters'
import { daysLeftText } from './days-left'

const inHours = (hours: number) => formatDate(new Date(Date.now() + hours * 3_600_000), 'YYYY-MM-DD HH:mm:ss')

it.each([
  ['ends in 25 hours has 2 days left', { is_vip: 1, vip_expire_time: inHours(25) }, '2'],
  ['ends in 23 hours has 1 day left', { is_vip: true, vip_expire_time: inHours(23) }, '1'],
  ['has ended has 0 days left', { is_vip: 1, vip_expire_time: inHours(-1) }, '0'],
  ['is active, but has no end date, is shown as expired (已过期)', { is_vip: 1 }, '已过期'],
  ['is not active has 0 days left, whatever its end date', { is_vip: 0, vip_expire_time: inHours(25) }, '0'],
])('a membership that %s', (_, user, days) => {
  expect(daysLeftText(user)).toBe(days)
})
