import { expect, it } from 'vitest'
import { commentAuthor } from './comment-author'

it.each([
  [{ username: '阿迟' }, '阿迟'],
  [{ username: '阿迟', reply_to_username: '墨白' }, '阿迟 回复 墨白'],
  [{ username: '用户_13800000000', reply_to_username: '13900000000' }, '墨友 回复 墨友'],
  [{}, '匿名用户'],
])('the author line of the comment %j is "%s", without any phone number', (comment, expected) =>
  expect(commentAuthor({ id: 1, content: '', ...comment })).toBe(expected),
)
