import { effectScope, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { usePagedList, type PagedListOptions, type PageRequest } from './usePagedList'

interface Row {
  id?: number | string
}
const ids = (from: number, to: number): Row[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }))

/** A list whose replies are given by hand. */
function listen(options: PagedListOptions<Row> = {}) {
  const asked: PageRequest[] = []
  const waiting: { answer: (reply: unknown) => Promise<void>; fail: (failure: unknown) => Promise<void> }[] =
    []
  const settled = () => new Promise<void>((done) => setTimeout(done))
  const scope = effectScope()
  const list = scope.run(() =>
    reactive(
      usePagedList<Row>((request) => {
        asked.push(request)
        return new Promise((resolve, reject) =>
          waiting.push({
            answer: (reply) => (resolve(reply), settled()),
            fail: (failure) => (reject(failure), settled()),
          }),
        )
      }, options),
    ),
  )!
  const answer = (reply: unknown) => waiting.at(-1)!.answer(reply)
  return { list, asked, waiting, answer, shown: () => list.rows.map(({ id }) => id), scope }
}

it('grows page by page to the end', async () => {
  const { list, asked, answer, shown } = listen()
  expect(list.status).toBe('idle')

  void list.loadMore()
  expect(list.status).toBe('loading')
  void list.loadMore()
  expect(asked).toHaveLength(1)

  await answer({ code: 200, data: { list: ids(1, 2), has_more: true } })
  expect(list.status).toBe('more')

  void list.loadMore()
  await answer({ code: 200, data: { list: [{ id: '2' }, { id: 3 }, {}, {}], has_more: false } })
  expect(asked.map(({ page }) => page)).toEqual([1, 2])
  expect(shown()).toEqual([1, 2, 3, undefined, undefined])
  expect(list.status).toBe('nomore')

  await list.loadMore()
  expect(asked).toHaveLength(2)
})

it.each<[string, PagedListOptions<Row>, unknown, string]>([
  ['a full page without a word', { pageSize: 2 }, ids(1, 2), 'more'],
  ['a short page without a word', { pageSize: 3 }, ids(1, 2), 'nomore'],
  ['a higher total', {}, { list: ids(1, 2), total: 3 }, 'more'],
  ['a total that is reached', { pageSize: 2 }, { list: ids(1, 2), total: 2 }, 'nomore'],
  [
    'a full page beside a total that tells nothing',
    { pageSize: 2, endsAtTotal: false },
    { list: ids(1, 2), total: 2 },
    'more',
  ],
  ['a full page that nobody has counted', { pageSize: 2 }, { list: ids(1, 2), total: 0 }, 'more'],
  ['further pages', {}, { list: ids(1, 2), pagination: { page: 1, total_pages: 2 } }, 'more'],
  ['the last of the pages', { pageSize: 2 }, { list: ids(1, 2), pagination: { total_pages: 1 } }, 'nomore'],
  ['an empty page that promises more', {}, { list: [], has_more: true }, 'idle'],
  ['a cursor', { by: 'cursor' }, { items: ids(1, 2), next_cursor: 'b' }, 'more'],
  ['no cursor', { by: 'cursor', pageSize: 2 }, { items: ids(1, 2), has_more: true }, 'nomore'],
  ['an empty page with a cursor', { by: 'cursor' }, { items: [], next_cursor: 'b' }, 'more'],
])('knows from %s whether more follows', async (_, options, reply, status) => {
  const { list, answer } = listen(options)
  void list.reload()
  await answer(reply)
  expect(list.status).toBe(status)
})

it('hands on the cursor and ends when it stays the same', async () => {
  const { list, asked, answer } = listen({ by: 'cursor' })
  void list.reload()
  await answer({ items: ids(1, 2), next_cursor: 'b' })
  void list.loadMore()
  expect(asked[1].cursor).toBe('b')
  await answer({ items: ids(3, 4), next_cursor: 'b' })
  expect(list.status).toBe('nomore')
})

it.each([
  [{ msg: '作品已下架' }, '作品已下架'],
  [new Error('您的网络遇到问题，请刷新后重试'), '您的网络遇到问题，请刷新后重试'],
  [new TypeError('x is undefined'), '加载失败'],
  [{ msg: '<html>错误</html>' }, '加载失败'],
  [undefined, '加载失败'],
])('keeps the rows after %o and asks for the same page again', async (failure, reason) => {
  const { list, asked, waiting, answer, shown } = listen()
  void list.reload()
  await answer({ list: ids(1, 2), has_more: true })
  void list.loadMore()
  await waiting[1].fail(failure)
  expect(list).toMatchObject({ status: 'error', error: reason, empty: false })

  void list.loadMore()
  expect(list.error).toBe('')
  await answer({ list: ids(3, 3), has_more: false })
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 2])
  expect(shown()).toEqual([1, 2, 3])
})

it('tells a refused first page from an empty one', async () => {
  const { list, answer } = listen()
  void list.reload()
  await answer({ code: 403, msg: '仅主人可见' })
  expect(list).toMatchObject({ status: 'error', error: '仅主人可见', empty: false })
  void list.loadMore()
  await answer({ code: 200, data: { list: [] } })
  expect(list).toMatchObject({ status: 'idle', error: '', empty: true })
})

it('keeps the rows of a reload until the new ones are here; the newest request wins', async () => {
  const { list, asked, waiting, shown } = listen()
  void list.reload()
  await waiting[0].answer({ list: ids(1, 2), has_more: true })

  void list.loadMore()
  void list.reload()
  await waiting[1].answer({ list: ids(3, 4), has_more: true })
  expect(shown()).toEqual([1, 2])
  expect(list.status).toBe('loading')

  void list.restart()
  expect(shown()).toEqual([])
  await waiting[3].answer({ list: ids(9, 9), has_more: true })
  await waiting[2].fail(new Error('late'))
  expect(shown()).toEqual([9])
  expect(list.status).toBe('more')

  void list.loadMore()
  expect(asked.at(-1)!.page).toBe(2)
})

it('misses no row that moved up when one was deleted', async () => {
  const { list, asked, answer, shown } = listen({ pageSize: 3 })
  void list.reload()
  await answer({ list: ids(1, 3), total: 5 })
  list.remove(list.rows[1])
  expect(list.total).toBe(4)

  void list.loadMore()
  await answer({ list: [{ id: 1 }, { id: 3 }, { id: 4 }], total: 4 })
  void list.loadMore()
  await answer({ list: [{ id: 5 }], total: 4 })
  expect(asked.map(({ page }) => page)).toEqual([1, 1, 2])
  expect(shown()).toEqual([1, 3, 4, 5])
  expect(list.status).toBe('nomore')
})

it('misses no row when one is deleted while the next page is on its way', async () => {
  const { list, asked, answer, shown } = listen({ pageSize: 3 })
  void list.reload()
  await answer({ list: ids(1, 3), total: 6 })
  void list.loadMore()
  list.remove(list.rows[1])
  await answer({ list: ids(5, 6), total: 5 })
  await answer({ list: [{ id: 1 }, { id: 3 }, { id: 4 }], total: 5 })
  void list.loadMore()
  await answer({ list: ids(5, 6), total: 5 })
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 1, 2])
  expect(shown()).toEqual([1, 3, 4, 5, 6])
  expect(list.status).toBe('nomore')
})

it('takes out a row that was chosen before the list was read again, and counts it once', async () => {
  const { list, answer, shown } = listen()
  void list.reload()
  await answer({ list: [{ id: 1 }, {}, {}], total: 3 })
  const [chosen, , nameless] = list.rows
  void list.reload()
  await answer({ list: [{ id: '1' }, nameless, {}], total: 3 })
  list.remove(chosen)
  list.remove(chosen)
  expect([shown(), list.total]).toEqual([[undefined, undefined], 2])
  list.remove(nameless)
  expect([shown(), list.total]).toEqual([[undefined], 1])
})

it('misses no row when some that stay in sight have left the list', async () => {
  const { list, asked, answer, shown } = listen({ pageSize: 2 })
  void list.reload()
  await answer({ list: ids(1, 2), total: 6 })
  void list.refresh()
  list.unlist()
  list.unlist()
  await answer({ list: ids(1, 2), total: 6 })

  void list.loadMore()
  await answer({ list: ids(3, 4), total: 4 })
  expect(list.status).toBe('more')
  void list.loadMore()
  await answer({ list: ids(5, 6), total: 4 })
  expect(asked.map(({ page }) => page)).toEqual([1, 1, 1, 2])
  expect(shown()).toEqual([1, 2, 3, 4, 5, 6])
  expect(list.status).toBe('nomore')
})

it('loads what is shown once more in one go, and changes nothing when a part of it fails', async () => {
  const { list, asked, waiting, answer, shown } = listen({ pageSize: 2 })
  void list.reload()
  await answer({ list: ids(1, 2), total: 5 })
  void list.loadMore()
  await answer({ list: ids(3, 4), total: 5 })

  const refresh = () => (void list.refresh(), waiting.slice(-2))
  const [first, second] = refresh()
  expect(asked.slice(-2).map(({ page }) => page)).toEqual([1, 2])
  expect(list.status).toBe('more')
  await first.answer({ list: ids(8, 9), total: 6 })
  await second.fail(new Error('lost'))
  expect(shown()).toEqual([1, 2, 3, 4])

  const [newFirst, newSecond] = refresh()
  await newSecond.answer({ list: ids(1, 2), total: 6 })
  await newFirst.answer({ list: ids(0, 1), total: 6 })
  expect(shown()).toEqual([0, 1, 2])
  void list.loadMore()
  expect(asked.at(-1)!.page).toBe(3)
})

it('asks for five pages once more at most, and keeps what lies beyond them', async () => {
  const { list, asked, waiting, answer, shown } = listen({ pageSize: 2 })
  for (let page = 1; page <= 6; page++) {
    void list.loadMore()
    await answer({ list: ids(2 * page - 1, 2 * page), has_more: true })
  }
  void list.refresh()
  const pages = waiting.slice(-5)
  // One is new, and another has come up from far below.
  const now = [{ id: 0 }, { id: 11 }, ...ids(1, 8)]
  for (const [index, page] of pages.entries())
    await page.answer({ list: now.slice(2 * index, 2 * index + 2), has_more: true })
  expect(shown()).toEqual([0, 11, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12])
  void list.loadMore()
  expect(asked.at(-1)!.page).toBe(7)
})

it('follows the cursors of what is shown once more, and goes on from the last one', async () => {
  const { list, asked, answer, shown } = listen({ by: 'cursor' })
  void list.reload()
  await answer({ items: ids(1, 2), next_cursor: 'b' })
  void list.loadMore()
  await answer({ items: ids(3, 4), next_cursor: 'd' })

  void list.refresh()
  await answer({ items: ids(0, 1), next_cursor: 'a' })
  await answer({ items: ids(2, 3), next_cursor: 'c' })
  expect(shown()).toEqual([0, 1, 2, 3])
  void list.loadMore()
  expect(asked.slice(2).map(({ cursor }) => cursor)).toEqual(['', 'a', 'c'])
})

it('does not put back what was moved or taken out while a reply was on its way', async () => {
  const { list, asked, waiting, answer, shown } = listen()
  void list.reload()
  await answer({ list: ids(1, 3), has_more: false })

  void list.refresh()
  list.move(0, 2)
  await waiting[1].answer({ list: ids(1, 3), has_more: false })
  expect(shown()).toEqual([2, 3, 1])

  void list.reload()
  list.remove(list.rows[0])
  await waiting[2].answer({ list: ids(1, 3), has_more: false })
  expect(asked).toHaveLength(4)
  expect(shown()).toEqual([3, 1])
  await answer({ list: [{ id: 3 }, { id: 1 }], has_more: false })
  expect(list.status).toBe('nomore')
})

it('drops a reply that outlives its component', async () => {
  const { list, answer, scope, shown } = listen()
  void list.reload()
  scope.stop()
  await answer({ list: ids(1, 2) })
  expect(shown()).toEqual([])
})

it('survives a request that fails before it is sent', async () => {
  const load = vi.fn(() => {
    throw new Error('请先登录')
  })
  const list = effectScope().run(() => usePagedList(load))!
  await list.reload()
  expect(list.error.value).toBe('请先登录')
  expect(list.loading.value).toBe(false)
})
