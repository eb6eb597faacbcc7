import { expect, test } from 'vitest'
import type { WritingFeature } from '@/api/records/writing-community'
import { writingCallDate } from './call-deadline'
import {
  circlePinRows,
  circleRows,
  tipAndCallRows,
  homePinRows,
  postRows,
  recommendedRows,
  articleAndWorkRows,
} from './rows'

const now = Date.parse('2025-06-30T12:00:00+08:00')

test.each([
  [
    'closes at the end of the day if its deadline has no time of day',
    '2025-06-30',
    '2025-06-30T23:59:59+08:00',
  ],
  ['closes at the time of day in its deadline', ' 2025-06-30 18:00 ', '2025-06-30T18:00:00+08:00'],
  [
    'closes at the exact second if its deadline contains seconds',
    '2025-06-30T18:00:07',
    '2025-06-30T18:00:07+08:00',
  ],
  ['has no closing time if its deadline is a day that does not exist', '2025-02-30', undefined],
  [
    'has no closing time if its deadline says 24:00, which is not a valid time',
    '2025-06-30 24:00',
    undefined,
  ],
  [
    'has no closing time if its deadline says 25:61, which is not a valid time',
    '2025-06-30 25:61',
    undefined,
  ],
  ['has no closing time if its deadline is written with slashes instead of hyphens', '2025/06/30', undefined],
  ['has no closing time if its deadline is 长期有效 (always open)', '长期有效', undefined],
  ['has no closing time if it has no deadline', undefined, undefined],
])('a call for submissions %s', (_, value, closes) => {
  expect(writingCallDate(value)?.timestamp).toBe(closes && Date.parse(closes))
})

test('a deadline is shown with its time zone only if it includes a time of day', () => {
  expect(writingCallDate('2025-06-30 18:00')).toMatchObject({
    iso: '2025-06-30T18:00:00+08:00',
    label: '2025-06-30 18:00（北京时间）',
  })
  expect(writingCallDate('2025-06-30')).toMatchObject({ iso: '2025-06-30', label: '2025-06-30' })
})

const call = (id: number, deadline: string, more: Partial<WritingFeature> = {}): WritingFeature => ({
  id,
  feature_kind: 'call',
  title: `征文${id}`,
  deadline,
  ...more,
})
const context = { seed: 'abc', seen: [], preferredPlatform: '', nowInDays: now / 86_400_000 }
const keysOf = (rows: { key: string }[]) => rows.map(({ key }) => key)

test('closed calls for submissions are not shown, even if they are pinned, and those with an invalid deadline never close', () => {
  const features = [
    call(1, '2025-06-30 12:00', { pin_priority: 9 }),
    call(2, '2025-02-30', { pin_priority: '3' }),
    call(3, '2025-06-30', { pin_priority: -1 }),
    { id: 4, feature_kind: 'tip', title: '技巧', pin_priority: 1 } as WritingFeature,
    call(5, '2025-07-01', { title: '' }),
  ]
  const feed = recommendedRows(
    { pins: [], posts: [], articlesAndWorks: [], tipsAndCalls: tipAndCallRows(features, now) },
    [],
    2,
    context,
  )
  expect(feed).toMatchObject([
    { key: 'feature-4', isHomePin: true },
    { key: 'feature-2', isHomePin: true, callDate: '' },
  ])
})

test('pinned entries come first in the feed and are not repeated, and answers to a pinned topic are left out', () => {
  const posts = postRows([
    { id: 7, kind: 'discussion' },
    { id: 7, kind: 'discussion', answer_id: 71 },
    { id: 8, kind: 'help', answer_id: 81 },
    { id: 8, kind: 'help' },
    { id: 9, kind: 'manuscript' },
  ])
  expect(keysOf(posts)).toEqual(['post-7', 'answer-7-71', 'post-8'])
  const pins = homePinRows([
    { id: 7, kind: 'discussion', pin_priority: 1 },
    { id: 3, kind: 'character', pin_priority: 5, isLegacy: true },
    { id: 12, kind: 'article', pin_priority: 5, isLegacy: true },
  ])
  const equals = [1, 2].map((id) => ({ id, kind: 'help', pin_priority: 1 }))
  expect(keysOf(homePinRows(equals))).toEqual(['post-2', 'post-1'])
  expect(keysOf(homePinRows(equals, true))).toEqual(['post-1', 'post-2'])
  const articlesAndWorks = articleAndWorkRows([
    { id: 3, kind: 'character' },
    { id: 12, kind: 'article' },
    { id: 13, kind: 'article' },
    { id: 13, kind: 'article' },
  ])
  const feed = recommendedRows({ pins, posts, articlesAndWorks, tipsAndCalls: [] }, [], 2, context)
  expect(keysOf(feed).slice(0, 3)).toEqual(['article:12', 'character:3', 'post-7'])
  expect(keysOf(feed).slice(3).sort()).toEqual(['article:13', 'post-8'])
  expect(feed[1].layout).toBe('oc')

  const circle = circleRows(circlePinRows([{ id: 7, kind: 'discussion' }]), posts)
  expect(keysOf(circle)).toEqual(['post-7', 'answer-7-71', 'post-8'])
})
