import { expect, it } from 'vitest'
import { chapterStatusBadge } from './chapters/chapter-texts'
import { formatStoryCount } from './header/counts'

it.each([
  ['众多', '0'],
  [999, '999'],
  [1200, '1.2k'],
  ['2000', '2k'],
  [99_999, '100k'],
  [100_000, '10w'],
  [999_999, '99w'],
  [1_000_000, '99w+'],
])('if the service sends %s as the number of likes, the user reads %s', (count, text) =>
  expect(formatStoryCount(count)).toBe(text),
)

it.each([
  [
    'that was approved is shown as published, even if it is locked against changes',
    { audit_status: 'approved', is_locked: 1 },
    '已发布',
  ],
  [
    'that is already published is shown as published, even while a review is pending',
    { audit_status: 'pending', status: 'published' },
    '已发布',
  ],
  [
    'that was rejected earlier is shown as under review if it is locked against changes again',
    { audit_status: 'rejected', is_locked: '1' },
    '审核中',
  ],
  ['that waits for its review is shown as under review', { audit_status: 'pending' }, '审核中'],
  ['that was rejected and can be changed again is shown as rejected', { audit_status: 'rejected' }, '已驳回'],
  ['that is a draft is shown as private', { status: 'draft', is_locked: 0 }, '私密'],
])('a chapter %s', (_, chapter, text) => expect(chapterStatusBadge({ id: 1, ...chapter }).text).toBe(text))
