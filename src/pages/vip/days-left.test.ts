import { expect, it } from 'vitest'
import { formatDate } from '@/shell/formatters'
import { daysLeft } from './days-left'

const inHours = (hours: number) => formatDate(new Date(Date.now() + hours * 3_600_000), 'YYYY-MM-DD HH:mm:ss')

it.each([
  ['25 hours ahead', { is_vip: 1, vip_expire_time: inHours(25) }, '2'],
  ['23 hours ahead', { is_vip: true, vip_expire_time: inHours(23) }, '1'],
  ['in the past', { is_vip: 1, vip_expire_time: inHours(-1) }, '0'],
  ['unknown', { is_vip: 1 }, '已过期'],
  ['of nobody', { is_vip: 0, vip_expire_time: inHours(25) }, '0'],
])('a membership that ends %s', (_, user, days) => {
  expect(daysLeft(user)).toBe(days)
})
