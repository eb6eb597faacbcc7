import { expect, it } from 'vitest'
import { bountyHint, formatBeijingDateTime } from './bounty/terms'
import { appendText, importLengths } from './chapters/import-length'
import { admitPhotos } from './photos/admit-photos'

const megabyte = 1024 * 1024
const png = (size = 1000) => ({ type: 'image/png', size })
const nothing = ''

it.each([
  ['the post can have nine at most', Array(7).fill(png()), Array(10).fill(png()), 2, '最多可添加 9 张图片。'],
  [
    'a GIF is rejected, the PNG after it is accepted',
    [],
    [{ type: 'image/gif', size: 9 }, png()],
    1,
    '请选择 JPG、PNG 或 WebP 图片。',
  ],
  ['one of 6 MB is rejected', [], [png(6 * megabyte)], 0, '单张图片需在 5 MB 以内。'],
  ['one of exactly 5 MB is accepted', [], [png(5 * megabyte)], 1, nothing],
  ['an empty file is rejected', [], [png(0)], 0, '单张图片需在 5 MB 以内。'],
  [
    'those beyond 7 MB in total are rejected',
    [png(2 * megabyte)],
    Array(3).fill(png(2 * megabyte)),
    2,
    '图片合计需在 7 MB 以内。',
  ],
  [
    'a small one is accepted even if a larger one before it was rejected',
    [png(5 * megabyte)],
    [png(3 * megabyte), png()],
    1,
    '图片合计需在 7 MB 以内。',
  ],
])('when photos are added to a post, %s', (_what, held, files, count, message) => {
  const result = admitPhotos(held, files)
  expect(result.admitted).toHaveLength(count)
  expect(result.message).toBe(message)
})

it.each([
  [25_000, 10, 20_000, 20_000, 19_988],
  [5000, 5999, 6000, 5000, 0],
  [5000, 5997, 6000, 5000, 1],
  [300, 100, 6000, 300, 300],
])(
  'a chapter of %i letters that is imported into a post with %i letters is cut off at the maximum length of a post, %i letters',
  (chapter, body, limit, replaceLength, appendLength) => {
    const lengths = importLengths('🌧'.repeat(chapter), '字'.repeat(body), limit)
    expect(lengths).toEqual({ replaceLength, appendLength })
    if (appendLength)
      expect([...appendText('字'.repeat(body), '🌧'.repeat(appendLength))].length).toBeLessThanOrEqual(limit)
  },
)

it.each([
  [15, 1000, '将冻结 15 啾币，平台抽成 10%，最佳回答预计到账 13.5 啾币。'],
  [3, 333, '将冻结 3 啾币，平台抽成 3.33%，最佳回答预计到账 2.9001 啾币。'],
  [100, 0, '将冻结 100 啾币，平台抽成 0%，最佳回答预计到账 100 啾币。'],
  [15, undefined, '发布时会核对抽成比例和预计到账金额。'],
  [0, 1000, '填写 0 即为免费求助。'],
])(
  'with a bounty of %s 啾币 and the fee %s (in basis points), the form for help requests says "%s"',
  (coins, rate, hint) => expect(bountyHint(coins, rate)).toBe(hint),
)

it('deadlines are formatted in Beijing time', () =>
  expect(formatBeijingDateTime(Date.parse('2026-12-31T15:57:30Z'))).toBe('2026-12-31T23:57'))
