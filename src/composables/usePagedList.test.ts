import { effectScope, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { usePagedList, type PagedListOptions, type PageRequest } from './usePagedList'

interface Row {
  id?: number | string
}
const ids = (from: number, to: number): Row[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }))

/** A list whose requests wait until the test calls `answer` or `fail`. */
function openList(options: PagedListOptions<Row> = {}) {
  const requests: PageRequest[] = []
  const pending: { answer: (reply: unknown) => Promise<void>; fail: (failure: unknown) => Promise<void> }[] =
    []
  const settled = () => new Promise<void>((done) => setTimeout(done))
  const scope = effectScope()
  const list = scope.run(() =>
    reactive(
      usePagedList<Row>((request) => {
        requests.push(request)
        return new Promise((resolve, reject) =>
          pending.push({
            answer: (reply) => (resolve(reply), settled()),
            fail: (failure) => (reject(failure), settled()),
          }),
        )
      }, options),
    ),
  )!
  const answer = (reply: unknown) => pending.at(-1)!.answer(reply)
  return { list, requests, pending, answer, shownIds: () => list.rows.map(({ id }) => id), scope }
}

it('a list loads page by page until its end', async () => {
  const { list, requests, answer, shownIds } = openList()
  expect(list.status).toBe('idle')

  void list.loadMore()
  expect(list.status).toBe('loading')
  void list.loadMore()
  expect(requests).toHaveLength(1)

  await answer({ code: 200, data: { list: ids(1, 2), has_more: true } })
  expect(list.status).toBe('more')

  void list.loadMore()
  await answer({ code: 200, data: { list: [{ id: '2' }, { id: 3 }, {}, {}], has_more: false } })
  expect(requests.map(({ page }) => page)).toEqual([1, 2])
  expect(shownIds()).toEqual([1, 2, 3, undefined, undefined])
  expect(list.status).toBe('nomore')

  await list.loadMore()
  expect(requests).toHaveLength(2)
})

it.each<[string, PagedListOptions<Row>, unknown, string]>([
  [
    'offers more rows after a full page if the service does not send the total number of rows',
    { pageSize: 2 },
    ids(1, 2),
    'more',
  ],
  ['ends after a page that is not full', { pageSize: 3 }, ids(1, 2), 'nomore'],
  [
    'offers more rows if the total number of rows is higher than the number of loaded ones',
    {},
    { list: ids(1, 2), total: 3 },
    'more',
  ],
  ['ends when the total number of rows is reached', { pageSize: 2 }, { list: ids(1, 2), total: 2 }, 'nomore'],
  [
    'offers more rows after a full page if the total number of rows is known to be wrong, and therefore ignored',
    { pageSize: 2, endsAtTotal: false },
    { list: ids(1, 2), total: 2 },
    'more',
  ],
  [
    'offers more rows after a full page if the service wrongly reports a total of 0 rows',
    { pageSize: 2 },
    { list: ids(1, 2), total: 0 },
    'more',
  ],
  [
    'offers more rows if the service reports further pages',
    {},
    { list: ids(1, 2), pagination: { page: 1, total_pages: 2 } },
    'more',
  ],
  [
    'ends after the last of the pages that the service reports',
    { pageSize: 2 },
    { list: ids(1, 2), pagination: { total_pages: 1 } },
    'nomore',
  ],
  [
    'ends after an empty page, even if the service promises more rows',
    {},
    { list: [], has_more: true },
    'idle',
  ],
  [
    'offers more rows if the service sends a cursor for the next page',
    { pagedBy: 'cursor' },
    { items: ids(1, 2), next_cursor: 'b' },
    'more',
  ],
  [
    'ends if the service sends no cursor for the next page',
    { pagedBy: 'cursor', pageSize: 2 },
    { items: ids(1, 2), has_more: true },
    'nomore',
  ],
  [
    'offers more rows after an empty page if the service sends a cursor for the next one',
    { pagedBy: 'cursor' },
    { items: [], next_cursor: 'b' },
    'more',
  ],
])('a list that loads page by page %s', async (_, options, reply, status) => {
  const { list, answer } = openList(options)
  void list.reload()
  await answer(reply)
  expect(list.status).toBe(status)
})

it('a list with cursors sends the last cursor to load more rows, and ends when the service repeats it', async () => {
  const { list, requests, answer } = openList({ pagedBy: 'cursor' })
  void list.reload()
  await answer({ items: ids(1, 2), next_cursor: 'b' })
  void list.loadMore()
  expect(requests[1].cursor).toBe('b')
  await answer({ items: ids(3, 4), next_cursor: 'b' })
  expect(list.status).toBe('nomore')
})

it.each([
  [{ msg: '作品已下架' }, '作品已下架'],
  [new Error('您的网络遇到问题，请刷新后重试'), '您的网络遇到问题，请刷新后重试'],
  [new TypeError('x is undefined'), '加载失败'],
  [{ msg: '<html>错误</html>' }, '加载失败'],
  [undefined, '加载失败'],
])(
  'if loading more rows fails with %o, the list keeps its rows, and a retry loads the same page',
  async (failure, reason) => {
    const { list, requests, pending, answer, shownIds } = openList()
    void list.reload()
    await answer({ list: ids(1, 2), has_more: true })
    void list.loadMore()
    await pending[1].fail(failure)
    expect(list).toMatchObject({ status: 'error', error: reason, empty: false })

    void list.loadMore()
    expect(list.error).toBe('')
    await answer({ list: ids(3, 3), has_more: false })
    expect(requests.map(({ page }) => page)).toEqual([1, 2, 2])
    expect(shownIds()).toEqual([1, 2, 3])
  },
)

it('a list whose first page is refused shows an error, not an empty list', async () => {
  const { list, answer } = openList()
  void list.reload()
  await answer({ code: 403, msg: '仅主人可见' })
  expect(list).toMatchObject({ status: 'error', error: '仅主人可见', empty: false })
  void list.loadMore()
  await answer({ code: 200, data: { list: [] } })
  expect(list).toMatchObject({ status: 'idle', error: '', empty: true })
})

it('a list shows its old rows during a reload, and ignores the replies to outdated requests', async () => {
  const { list, requests, pending, shownIds } = openList()
  void list.reload()
  await pending[0].answer({ list: ids(1, 2), has_more: true })

  void list.loadMore()
  void list.reload()
  await pending[1].answer({ list: ids(3, 4), has_more: true })
  expect(shownIds()).toEqual([1, 2])
  expect(list.status).toBe('loading')

  void list.clearAndReload()
  expect(shownIds()).toEqual([])
  await pending[3].answer({ list: ids(9, 9), has_more: true })
  await pending[2].fail(new Error('late'))
  expect(shownIds()).toEqual([9])
  expect(list.status).toBe('more')

  void list.loadMore()
  expect(requests.at(-1)!.page).toBe(2)
})

it('loading more rows skips none after a row was deleted', async () => {
  const { list, requests, answer, shownIds } = openList({ pageSize: 3 })
  void list.reload()
  await answer({ list: ids(1, 3), total: 5 })
  list.removeRow(list.rows[1])
  expect(list.total).toBe(4)

  void list.loadMore()
  await answer({ list: [{ id: 1 }, { id: 3 }, { id: 4 }], total: 4 })
  void list.loadMore()
  await answer({ list: [{ id: 5 }], total: 4 })
  expect(requests.map(({ page }) => page)).toEqual([1, 1, 2])
  expect(shownIds()).toEqual([1, 3, 4, 5])
  expect(list.status).toBe('nomore')
})

it('loading more rows skips none if a row is deleted meanwhile', async () => {
  const { list, requests, answer, shownIds } = openList({ pageSize: 3 })
  void list.reload()
  await answer({ list: ids(1, 3), total: 6 })
  void list.loadMore()
  list.removeRow(list.rows[1])
  await answer({ list: ids(5, 6), total: 5 })
  await answer({ list: [{ id: 1 }, { id: 3 }, { id: 4 }], total: 5 })
  void list.loadMore()
  await answer({ list: ids(5, 6), total: 5 })
  expect(requests.map(({ page }) => page)).toEqual([1, 2, 1, 2])
  expect(shownIds()).toEqual([1, 3, 4, 5, 6])
  expect(list.status).toBe('nomore')
})

it('a row from before a reload can still be removed after it, and removing it twice lowers the total only once', async () => {
  const { list, answer, shownIds } = openList()
  void list.reload()
  await answer({ list: [{ id: 1 }, {}, {}], total: 3 })
  const [chosen, , nameless] = list.rows
  void list.reload()
  await answer({ list: [{ id: '1' }, nameless, {}], total: 3 })
  list.removeRow(chosen)
  list.removeRow(chosen)
  expect([shownIds(), list.total]).toEqual([[undefined, undefined], 2])
  list.removeRow(nameless)
  expect([shownIds(), list.total]).toEqual([[undefined], 1])
})

it('loading more rows skips none if the service no longer lists some rows on the screen', async () => {
  const { list, requests, answer, shownIds } = openList({ pageSize: 2 })
  void list.reload()
  await answer({ list: ids(1, 2), total: 6 })
  void list.refresh()
  list.noteRowLeftList()
  list.noteRowLeftList()
  await answer({ list: ids(1, 2), total: 6 })

  void list.loadMore()
  await answer({ list: ids(3, 4), total: 4 })
  expect(list.status).toBe('more')
  void list.loadMore()
  await answer({ list: ids(5, 6), total: 4 })
  expect(requests.map(({ page }) => page)).toEqual([1, 1, 1, 2])
  expect(shownIds()).toEqual([1, 2, 3, 4, 5, 6])
  expect(list.status).toBe('nomore')
})

it('a refresh loads all pages on the screen at once, and changes nothing if one of them fails', async () => {
  const { list, requests, pending, answer, shownIds } = openList({ pageSize: 2 })
  void list.reload()
  await answer({ list: ids(1, 2), total: 5 })
  void list.loadMore()
  await answer({ list: ids(3, 4), total: 5 })

  const refresh = () => (void list.refresh(), pending.slice(-2))
  const [first, second] = refresh()
  expect(requests.slice(-2).map(({ page }) => page)).toEqual([1, 2])
  expect(list.status).toBe('more')
  await first.answer({ list: ids(8, 9), total: 6 })
  await second.fail(new Error('lost'))
  expect(shownIds()).toEqual([1, 2, 3, 4])

  const [newFirst, newSecond] = refresh()
  await newSecond.answer({ list: ids(1, 2), total: 6 })
  await newFirst.answer({ list: ids(0, 1), total: 6 })
  expect(shownIds()).toEqual([0, 1, 2])
  void list.loadMore()
  expect(requests.at(-1)!.page).toBe(3)
})

it('a refresh loads at most five pages, and keeps the rows below them', async () => {
  const { list, requests, pending, answer, shownIds } = openList({ pageSize: 2 })
  for (let page = 1; page <= 6; page++) {
    void list.loadMore()
    await answer({ list: ids(2 * page - 1, 2 * page), has_more: true })
  }
  void list.refresh()
  const pages = pending.slice(-5)
  // Row 0 is new. Row 11, which was on the sixth page, is now on the first page.
  const now = [{ id: 0 }, { id: 11 }, ...ids(1, 8)]
  for (const [index, page] of pages.entries())
    await page.answer({ list: now.slice(2 * index, 2 * index + 2), has_more: true })
  expect(shownIds()).toEqual([0, 11, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12])
  void list.loadMore()
  expect(requests.at(-1)!.page).toBe(7)
})

it('a refresh of a list with cursors loads page by page, and further rows continue from the last cursor', async () => {
  const { list, requests, answer, shownIds } = openList({ pagedBy: 'cursor' })
  void list.reload()
  await answer({ items: ids(1, 2), next_cursor: 'b' })
  void list.loadMore()
  await answer({ items: ids(3, 4), next_cursor: 'd' })

  void list.refresh()
  await answer({ items: ids(0, 1), next_cursor: 'a' })
  await answer({ items: ids(2, 3), next_cursor: 'c' })
  expect(shownIds()).toEqual([0, 1, 2, 3])
  void list.loadMore()
  expect(requests.slice(2).map(({ cursor }) => cursor)).toEqual(['', 'a', 'c'])
})

it('a row that the user moves or removes while the list is loading stays moved or removed when the reply arrives', async () => {
  const { list, requests, pending, answer, shownIds } = openList()
  void list.reload()
  await answer({ list: ids(1, 3), has_more: false })

  void list.refresh()
  list.move(0, 2)
  await pending[1].answer({ list: ids(1, 3), has_more: false })
  expect(shownIds()).toEqual([2, 3, 1])

  void list.reload()
  list.removeRow(list.rows[0])
  await pending[2].answer({ list: ids(1, 3), has_more: false })
  expect(requests).toHaveLength(4)
  expect(shownIds()).toEqual([3, 1])
  await answer({ list: [{ id: 3 }, { id: 1 }], has_more: false })
  expect(list.status).toBe('nomore')
})

it('a list ignores a reply that arrives after its component was unmounted', async () => {
  const { list, answer, scope, shownIds } = openList()
  void list.reload()
  scope.stop()
  await answer({ list: ids(1, 2) })
  expect(shownIds()).toEqual([])
})

it('a list shows an error if `load` throws before it sends a request', async () => {
  const load = vi.fn(() => {
    throw new Error('请先登录')
  })
  const list = effectScope().run(() => usePagedList(load))!
  await list.reload()
  expect(list.error.value).toBe('请先登录')
  expect(list.loading.value).toBe(false)
})
