import { expect, it } from 'vitest'
import { bountyHint, formatBeijingDateTime } from './bounty/terms'
import { appended, roomFor } from './chapters/room'
import { admitPhotos } from './photos/admit'

const mega = 1024 * 1024
const png = (size = 1000) => ({ type: 'image/png', size })
const nothing = ''

it.each([
  ['seven and ten more', Array(7).fill(png()), Array(10).fill(png()), 2, '最多可添加 9 张图片。'],
  ['a GIF before a PNG', [], [{ type: 'image/gif', size: 9 }, png()], 1, '请选择 JPG、PNG 或 WebP 图片。'],
  ['one that is too large', [], [png(6 * mega)], 0, '单张图片需在 5 MB 以内。'],
  ['one of just 5 MiB', [], [png(5 * mega)], 1, nothing],
  ['an empty file', [], [png(0)], 0, '单张图片需在 5 MB 以内。'],
  ['too much together', [png(2 * mega)], Array(3).fill(png(2 * mega)), 2, '图片合计需在 7 MB 以内。'],
  ['a small one after too much', [png(5 * mega)], [png(3 * mega), png()], 1, '图片合计需在 7 MB 以内。'],
])('photos: %s', (_what, held, files, count, message) => {
  const result = admitPhotos(held, files)
  expect(result.admitted).toHaveLength(count)
  expect(result.message).toBe(message)
})

it.each([
  [25_000, 10, 20_000, 20_000, 19_988],
  [5000, 5999, 6000, 5000, 0],
  [5000, 5997, 6000, 5000, 1],
  [300, 100, 6000, 300, 300],
])('a chapter of %i over a text of %i within %i', (chapter, body, limit, replaceCount, appendCount) => {
  const room = roomFor('🌧'.repeat(chapter), '字'.repeat(body), limit)
  expect(room).toEqual({ replaceCount, appendCount })
  if (appendCount)
    expect([...appended('字'.repeat(body), '🌧'.repeat(appendCount))].length).toBeLessThanOrEqual(limit)
})

it.each([
  [15, 1000, '将冻结 15 啾币，平台抽成 10%，最佳回答预计到账 13.5 啾币。'],
  [3, 333, '将冻结 3 啾币，平台抽成 3.33%，最佳回答预计到账 2.9001 啾币。'],
  [100, 0, '将冻结 100 啾币，平台抽成 0%，最佳回答预计到账 100 啾币。'],
  [15, undefined, '发布时会核对抽成比例和预计到账金额。'],
  [0, 1000, '填写 0 即为免费求助。'],
])('a bounty of %s at a rate of %s', (coins, rate, hint) => expect(bountyHint(coins, rate)).toBe(hint))

it('tells the time in Beijing', () =>
  expect(formatBeijingDateTime(Date.parse('2026-12-31T15:57:30Z'))).toBe('2026-12-31T23:57'))
