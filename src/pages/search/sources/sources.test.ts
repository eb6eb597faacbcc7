import { expect, it, vi } from 'vitest'
import type { SearchResultItem, SourceKind } from './search-result-item'
import { loadSourcePage } from './sources'

/** The reply to every API call, whatever its name. */
const reply = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ api: new Proxy({}, { get: () => reply }) }))

const request = { keyword: '灯', page: 1, cursor: '', size: 2 }
const read = (kind: SourceKind, ...items: object[]) => {
  reply.mockResolvedValueOnce({ code: 200, data: { items, list: items } })
  return loadSourcePage(kind, request)
}

it.each<[string, SourceKind, object, Partial<SearchResultItem>]>([
  [
    'a character is listed with its era, gender and age',
    'character',
    { name: '沈渡', era: 'modern', gender: 'female', age: 20 },
    { _extra: '现代 · 女 · 20岁' },
  ],
  [
    'a character without a name has no title, and an age of 0 is not shown',
    'character',
    { gender: 'unknown', age: 0 },
    { _title: '', _extra: '其他' },
  ],
  [
    'a character whose era is unknown to the app is listed with the era as the service sends it',
    'character',
    { era: 'constructor' },
    { _extra: 'constructor' },
  ],
  ['a comic is listed with its popularity', 'comic', { title: '归舟', heat: 7 }, { _extra: '热度 7' }],
  [
    'a comic is listed with its world, and with a popularity of 0 if the service sends none',
    'comic',
    { world_name: '雾都' },
    { _extra: '雾都 · 热度 0' },
  ],
  [
    'the text of an article is shown without its HTML tags',
    'article',
    { content: '<p>a&nbsp;b</p>' },
    { _desc: 'a b', _extra: '文章 · 赞 0' },
  ],
  [
    'the text of an article is cut after 80 characters',
    'article',
    { content: `<b>  灯</b>${'长'.repeat(90)}` },
    { _desc: `  灯${'长'.repeat(77)}` },
  ],
  [
    'an entry of the public library opens its own page',
    'library',
    { name: '借火' },
    { _extra: '公有库 · 使用 0', _route: '/pages/library-detail/library-detail?id=7' },
  ],
  [
    'a post of the writing community without replies shows its author, but no number of replies',
    'circle',
    { kind: 'help', answer_id: 0, reply_count: 0, author: '青梧' },
    { _extra: '青梧' },
  ],
  [
    'a question from the writing community opens without jumping to one of its answers',
    'circle',
    { kind: 'help', answer_id: 0 },
    { _writingPage: { kind: 'help', post: 7, answer: undefined } },
  ],
  [
    'a call for submissions shows the day of its deadline',
    'calls',
    { deadline: '2026-12-30 18:00', archived: '0' },
    { _extra: '2026-12-30 截稿', archived: false },
  ],
  [
    'an archived call for submissions is marked as archived',
    'calls',
    { platform: '渡口', archived: '1' },
    { _extra: '渡口', archived: true },
  ],
])('in the search results, %s', async (_, kind, record, expected) => {
  const { items } = await read(kind, { id: '7', ...record })
  expect(items).toMatchObject([expected])
})

it('a topic and its answers get different ids in the search results', async () => {
  const { items } = await read('circle', { id: 3 }, { id: 3, answer_id: 8 }, { id: 3, answer_id: 9 })
  expect(new Set(items.map(({ _id }) => _id)).size).toBe(3)
})

it.each<[string, SourceKind, unknown, string]>([
  [
    'if a search for articles fails without a reason, a general error message is shown',
    'article',
    { success: false },
    '加载失败',
  ],
  [
    'if the service replies to a search for users with a web page, a general error message is shown',
    'user',
    '<html>',
    '加载失败',
  ],
  [
    'if the service refuses a search for worlds, the reason that it gives is shown',
    'world',
    { code: 400, msg: '搜索过于频繁' },
    '搜索过于频繁',
  ],
  [
    'if the reply to a search in the writing community contains no list of posts, an error message is shown',
    'circle',
    { code: 200, data: {} },
    '创作圈暂时无法加载',
  ],
  [
    'if a search for calls for submissions fails, the error message says that these cannot be loaded',
    'calls',
    { code: 500, data: { items: [] } },
    '征稿暂时无法加载',
  ],
])('%s', async (_, kind, body, error) => {
  reply.mockResolvedValueOnce(body)
  expect(await loadSourcePage(kind, request)).toMatchObject({ items: [], hasMore: false, error })
})
