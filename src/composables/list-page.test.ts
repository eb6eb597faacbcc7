import { expect, it } from 'vitest'
import { readListPage } from './list-page'

const rows = [{ id: 1 }, { id: 2 }]
const missingFields = { hasMore: undefined, total: undefined, totalPages: undefined, nextCursor: '' }

it.each<[string, unknown, object]>([
  ['a bare list', rows, {}],
  ['a list with gaps', { code: 200, data: { list: { 0: rows[0], 3: rows[1] }, total: 2 } }, { total: 2 }],
  ['a list with empty entries', [rows[0], null, rows[1]], {}],
  ['items beside an empty list', { code: 200, data: { list: [], items: rows } }, {}],
  ['a bare list in data', { code: 200, data: rows, total: 9 }, { total: 9 }],
  ['list with has_more', { code: 200, data: { list: rows, has_more: true } }, { hasMore: true }],
  ['items with hasMore', { code: '200', data: { items: rows, hasMore: 0 } }, { hasMore: false }],
  ['"0" is the end', { list: rows, has_more: '0' }, { hasMore: false }],
  ['null in has_more is ignored', { list: rows, has_more: null, total: '41' }, { total: 41 }],
  [
    'empty texts are ignored',
    { list: rows, has_more: '', total: '', pagination: { total: 9 } },
    { total: 9 },
  ],
  ['a total of 0 beside rows is ignored', { list: rows, total: '0' }, {}],
  ['code 0 beside rows is no error', { code: 0, msg: '获取成功', data: { list: rows } }, {}],
  [
    'a pagination record',
    {
      success: true,
      data: { list: rows, pagination: { page: 1, page_size: 20, total: 30, total_pages: 2 } },
    },
    { total: 30, totalPages: 2 },
  ],
  ['data in data', { code: 200, data: { data: { entries: rows }, has_more: 1 } }, { hasMore: true }],
  ['a cursor', { code: 200, data: { entries: rows, next_cursor: 77 } }, { nextCursor: '77' }],
  ['the last cursor', { code: 200, data: { items: rows, next_cursor: null } }, {}],
])('reads a page of a list: %s', (_, reply, said) => {
  expect(readListPage(reply)).toMatchObject({ rows, ...missingFields, ...said })
})

it.each([
  { code: 200, data: null },
  { code: 200, data: [] },
  { code: 200, data: { has_more: false } },
  { code: 0, msg: 'ok', data: [] },
  { code: 0, msg: '暂无数据', data: { list: [] } },
  {},
])('reads a reply without rows as an empty list: %j', (reply) => expect(readListPage(reply).rows).toEqual([]))

it.each([
  [{ code: 403, msg: '无权查看', data: { list: rows } }, '无权查看'],
  [{ code: 0, message: '请先登录' }, '请先登录'],
  [{ code: '0', msg: '请先登录', data: [] }, '请先登录'],
  [{ code: 0, success: false, data: rows }, ''],
  [{ success: false, msg: '文章不存在' }, '文章不存在'],
  ['<html>502 Bad Gateway</html>', ''],
  ['', ''],
  [null, ''],
])('throws if the service refuses: %j', (reply, reason) => {
  expect(() => readListPage(reply)).toThrow(expect.objectContaining({ message: reason }))
})

it.each([{ events: [rows[0], null, rows[1]] }, { events: null, items: { 0: rows[0], 2: rows[1] } }])(
  'reads rows from a field with an unusual name: %j',
  (data) => {
    const reply = { code: 200, data: { data: { ...data, has_more: true } } }
    expect(readListPage(reply, ({ events }) => events)).toMatchObject({ rows, hasMore: true })
  },
)
