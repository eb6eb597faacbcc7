import { expect, it } from 'vitest'
import { usernameFault } from './username-rules'

it.each([
  ['', '请输入新用户名'],
  ['a', '用户名至少2个字符'],
  ['渡口守灯的人', ''],
  ['渡口守灯的人们', '用户名最多6个中文或12个英文字符'],
  ['lighthouse12', ''],
  ['渡口守灯人abc', '用户名最多6个中文或12个英文字符'],
  ['🏮🏮🏮', ''],
  ['🏮🏮🏮a', '用户名最多6个中文或12个英文字符'],
])('the username "%s" gives the error "%s" (empty if it is allowed)', (name, fault) =>
  expect(usernameFault(name)).toBe(fault),
)
