import { expect, it } from 'vitest'
import { readListPage } from './list-page'

const rows = [{ id: 1 }, { id: 2 }]
const missingFields = { hasMore: undefined, total: undefined, totalPages: undefined, nextCursor: '' }

it.each<[string, unknown, object]>([
  ['a reply that is only a list', rows, {}],
  [
    'a list sent as an object with gaps in its numbering',
    { code: 200, data: { list: { 0: rows[0], 3: rows[1] }, total: 2 } },
    { total: 2 },
  ],
  ['a list with empty entries, which are left out', [rows[0], null, rows[1]], {}],
  ['the rows in `items` if `list` is empty', { code: 200, data: { list: [], items: rows } }, {}],
  ['the rows if `data` itself is the list', { code: 200, data: rows, total: 9 }, { total: 9 }],
  [
    'the fields `list` and `has_more`',
    { code: 200, data: { list: rows, has_more: true } },
    { hasMore: true },
  ],
  [
    'the fields `items` and `hasMore`',
    { code: '200', data: { items: rows, hasMore: 0 } },
    { hasMore: false },
  ],
  ['the text "0" in `has_more` as the end of the list', { list: rows, has_more: '0' }, { hasMore: false }],
  [
    'the total number of rows even if `has_more` does not say whether there are more pages',
    { list: rows, has_more: null, total: '41' },
    { total: 41 },
  ],
  [
    'the total number of rows from `pagination` if the field `total` beside the rows is an empty text',
    { list: rows, has_more: '', total: '', pagination: { total: 9 } },
    { total: 9 },
  ],
  ['the rows if the total beside them is 0', { list: rows, total: '0' }, {}],
  ['the rows of a successful reply with the code 0', { code: 0, msg: '获取成功', data: { list: rows } }, {}],
  [
    'the total numbers of rows and pages from `pagination`',
    {
      success: true,
      data: { list: rows, pagination: { page: 1, page_size: 20, total: 30, total_pages: 2 } },
    },
    { total: 30, totalPages: 2 },
  ],
  [
    'the rows in a `data` field inside of `data`',
    { code: 200, data: { data: { entries: rows }, has_more: 1 } },
    { hasMore: true },
  ],
  [
    'the cursor of the next page',
    { code: 200, data: { entries: rows, next_cursor: 77 } },
    { nextCursor: '77' },
  ],
  ['the last page, which has no next cursor', { code: 200, data: { items: rows, next_cursor: null } }, {}],
])('when `readListPage` gets a reply of the service, it reads %s', (_, reply, said) => {
  expect(readListPage(reply)).toMatchObject({ rows, ...missingFields, ...said })
})

it.each([
  { code: 200, data: null },
  { code: 200, data: [] },
  { code: 200, data: { has_more: false } },
  { code: 0, msg: 'ok', data: [] },
  { code: 0, msg: '暂无数据', data: { list: [] } },
  {},
])('a successful reply without rows is read as an empty list: %j', (reply) =>
  expect(readListPage(reply).rows).toEqual([]),
)

it.each([
  [{ code: 403, msg: '无权查看', data: { list: rows } }, '无权查看'],
  [{ code: 0, message: '请先登录' }, '请先登录'],
  [{ code: '0', msg: '请先登录', data: [] }, '请先登录'],
  [{ code: 0, success: false, data: rows }, ''],
  [{ success: false, msg: '文章不存在' }, '文章不存在'],
  ['<html>502 Bad Gateway</html>', ''],
  ['', ''],
  [null, ''],
])(
  'reading a list from the reply %j throws an error, since the reply is a refusal or unreadable',
  (reply, reason) => {
    expect(() => readListPage(reply)).toThrow(expect.objectContaining({ message: reason }))
  },
)

it.each<[string, object]>([
  ['reads them from there and leaves out empty entries', { events: [rows[0], null, rows[1]] }],
  ['reads them from `items` if `events` is empty', { events: null, items: { 0: rows[0], 2: rows[1] } }],
])('when `readListPage` is told to look for rows in the field `events`, it %s', (_, data) => {
  const reply = { code: 200, data: { data: { ...data, has_more: true } } }
  expect(readListPage(reply, ({ events }) => events)).toMatchObject({ rows, hasMore: true })
})
