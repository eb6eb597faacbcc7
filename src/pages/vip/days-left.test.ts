import { expect, it } from 'vitest'
import { formatDate } from '@/shell/formatters'
import { daysLeft } from './days-left'

const inHours = (hours: number) => formatDate(new Date(Date.now() + hours * 3_600_000), 'YYYY-MM-DD HH:mm:ss')

it.each([
  ['ends in 25 hours', { is_vip: 1, vip_expire_time: inHours(25) }, '2'],
  ['ends in 23 hours', { is_vip: true, vip_expire_time: inHours(23) }, '1'],
  ['has ended', { is_vip: 1, vip_expire_time: inHours(-1) }, '0'],
  ['has no end date', { is_vip: 1 }, '已过期'],
  ['is not active', { is_vip: 0, vip_expire_time: inHours(25) }, '0'],
])('the remaining days are right for a membership that %s', (_, user, days) => {
  expect(daysLeft(user)).toBe(days)
})
