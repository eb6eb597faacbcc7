import { expect, it } from 'vitest'
import { commentAuthor } from './comment-author'

it.each([
  [{ username: '阿迟' }, '阿迟'],
  [{ username: '阿迟', reply_to_username: '墨白' }, '阿迟 回复 墨白'],
  [{ username: '用户_13800000000', reply_to_username: '13900000000' }, '墨友 回复 墨友'],
  [{}, '匿名用户'],
])(
  'above a comment, the app shows who wrote it and whom it answers, with 墨友 instead of a phone number: %j becomes "%s"',
  (comment, expected) => expect(commentAuthor({ id: 1, content: '', ...comment })).toBe(expected),
)
