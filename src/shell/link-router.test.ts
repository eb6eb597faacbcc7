import { beforeEach, describe, expect, it, vi } from 'vitest'
import { definePages, reLaunch, topPage } from '@/platform/pages'
import { openExternal } from '@/platform/system'
import { resolveAssetUrl, worldAssetUrl } from './asset-url'
import { communityRouteOf, openBannerItem, openCommunityKind, openLink, openUserProfile } from './link-router'
import { pageTable } from './page-table'

vi.mock('@/platform/system', () => ({ openExternal: vi.fn() }))
vi.mock('@/api/origin', () => ({
  LIVE_SERVICE_ORIGIN: 'https://www.Ink.example',
  SERVICE_ORIGIN: 'http://10.0.0.1:9000',
}))
definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, async () => ({ default: {} })])))

const home = 'index'
const site = 'https://www.Ink.example'
/** Returns the folder name of the page that is open, and the query that it received. */
const opened = () => [topPage()!.entry.path.split('/')[1], { ...topPage()!.query }]

beforeEach(async () => {
  localStorage.clear()
  localStorage.setItem('token', '"t"')
  vi.mocked(openExternal).mockClear()
  await reLaunch('pages/index/index')
})

describe('a link to a page of the app', () => {
  it.each([
    ['opens a novel, even if the link ends with a slash', '/novel/12/', 'novel-detail', { id: '12' }],
    [
      'opens the novel in its path, even if the query names another one',
      '#/novel/12?id=99',
      'novel-detail',
      { id: '12' },
    ],
    [
      'opens a chapter if the link begins with the address of the website',
      'https://WWW.ink.example/novel/3/chapter/4#top',
      'chapter-read',
      { novelId: '3', chapterId: '4' },
    ],
    [
      'opens the followers of a user if these are named after the #',
      'http://ink.example/x?y=1#/user/7/followers',
      'user-follows',
      { id: '7', type: 'followers' },
    ],
    [
      'opens the comic editor for the chapter in the query',
      '/comic-editor?chapter_id=7',
      'comic-editor',
      { chapter_id: '7' },
    ],
    ['opens 福利中心 without the unknown data in the query', '/vip?x=1', 'vip', {}],
    [
      'opens a chat, and decodes special characters in the query',
      '/pages/chat/chat?id=5&source=a%26b',
      'chat',
      { id: '5', source: 'a&b' },
    ],
    [
      'opens the articles of a category, even if its Chinese name is encoded in the link',
      '/articles/%E7%8E%84%E5%B9%BB',
      'articles',
      { category: '玄幻' },
    ],
    [
      'opens the articles of a category, even if its name contains & and =',
      '/articles/a&id=3',
      'articles',
      { category: 'a&id=3' },
    ],
    [
      'opens the articles of a category, even if its name contains a percent sign',
      '/articles/100%',
      'articles',
      { category: '100%' },
    ],
    [
      'opens the search, even if the search text contains a percent sign',
      '/search?keyword=100%',
      'search',
      { keyword: '100%' },
    ],
    ['opens the home page if the app has no such page', '/pages/none/none', home, {}],
  ])('%s', (_, link, page, query) => {
    localStorage.clear()
    expect(openLink(link)).toBe(true)
    expect(opened()).toEqual([page, query])
  })
})

describe('a link to the community', () => {
  it.each([
    ['is recognised if it consists only of a # and a path', '#/writing/help', '/writing/help'],
    [
      'is recognised if it begins with the address of the website',
      'https://ink.example/#/writing/calls?call=3',
      '/writing/calls?call=3',
    ],
    [
      'is recognised if it begins with the address of the service',
      'http://10.0.0.1:9000/#/writing',
      '/writing',
    ],
    ['is ignored if the community has no such page', '#/writing/other', ''],
    [
      'is ignored if it contains “..” and so leads to a page outside of the community',
      '/writing/help/../vip',
      '',
    ],
    [
      'is not confused with a link to another website that has the same path',
      'https://evil.example/#/writing',
      '',
    ],
    ['is ignored if it is a number instead of a text', 7, ''],
  ])('%s', (_, link, route) => expect(communityRouteOf(link)).toBe(route))

  it('opens the community for signed-in users and the login page for guests', () => {
    openLink('/writing/help')
    expect(opened()).toEqual(['webview', { community: '/writing/help', requireAuth: '1' }])
    localStorage.clear()
    expect(openLink('/writing/help')).toBe(true)
    expect(opened()).toEqual(['login', {}])
  })

  it.each([
    [{ kind: 'help', mine: true, page: 0, tag: '' }, '/writing/help?mine=1'],
    [{ kind: 'discussion', post: 12, answer: '0' }, '/writing?kind=discussion&post=12'],
    [{ kind: 'calls', word: '甲&#乙' }, `/writing/calls?word=${encodeURIComponent('甲&#乙')}`],
    [{}, '/writing'],
  ])('with the filters %j is %s', (request, community) => {
    expect(openCommunityKind(request, { requireAuth: false })).toBe(true)
    expect(opened()).toEqual(['webview', { community }])
  })
})

it.each([
  ['https://www.Ink.example', 'https://ink.example', true],
  ['https://ink.example', 'https://other.ink.example', false],
  ['https://ink.com.cn', 'https://com.cn', false],
  ['https://ink.github.io', 'https://github.io', false],
])('if the service is at %s, pages of %s receive the login: %s', async (service, origin, isOwn) => {
  vi.resetModules()
  vi.doMock('@/api/origin', () => ({ LIVE_SERVICE_ORIGIN: service, SERVICE_ORIGIN: service }))
  expect((await import('./link-router')).isOwnOrigin(origin)).toBe(isOwn)
})

describe('a web link without a page of its own in the app', () => {
  it.each([
    ['https://other.example/a?b=1&c=%2F', 'https://other.example/a?b=1&c=%2F'],
    ['https://ink.example:8443/novel/3', 'https://ink.example:8443/novel/3'],
    ['https://ink.example@evil.example/novel/3', 'https://ink.example@evil.example/novel/3'],
    ['/ranklist', `${site}/ranklist`],
    ['#/writing/other', `${site}/writing/other`],
    ['/novel/12abc', `${site}/novel/12abc`],
    ['//evil.example/x', `${site}//evil.example/x`],
  ])('%s opens inside the app as the web page %s', (link, url) => {
    expect(openLink(link, { title: '榜单' })).toBe(false)
    expect(opened()).toEqual(['webview', { url, title: '榜单', requireAuth: '1' }])
  })

  it('opens the login page for guests, unless the link needs no login', () => {
    localStorage.clear()
    openLink('/ranklist', { requireAuth: false })
    expect(opened()).toEqual(['webview', { url: `${site}/ranklist` }])
    openLink('/ranklist')
    expect(opened()).toEqual(['login', {}])
  })
})

it.each([
  ['to an e-mail address', ' mailto:a@b.example '],
  ['that contains a script', 'javascript:alert(1)'],
  ['with an incomplete address', 'novel/12'],
])(
  'a link %s opens no page of the app, but is passed to `openExternal`, which refuses invalid and dangerous links',
  (_, link) => {
    expect(openLink(link)).toBe(false)
    expect(openExternal).toHaveBeenCalledWith(link.trim())
    expect(opened()).toEqual([home, {}])
  },
)

it.each([
  ['a missing link', undefined],
  ['a link that is null', null],
  ['an empty link', ''],
  ['a link that consists only of blanks', '  '],
  ['a number instead of a link', 12],
  ['an object instead of a link', {}],
])('%s opens no page', (_, link) => {
  expect(openLink(link)).toBe(false)
  expect(openExternal).not.toHaveBeenCalled()
  expect(opened()).toEqual([home, {}])
})

it.each([
  [
    'with a link opens the page of that link, even if the banner also belongs to an article',
    { external_url: '/novel/3', article_id: 4 },
    'novel-detail',
    { id: '3' },
  ],
  [
    'of an article opens that article, even if its id contains special characters',
    { article_id: '4&x=1' },
    'article-detail',
    { id: '4&x=1' },
  ],
  ['with the article id 0, which means that it has no article, opens nothing', { article_id: '0' }, home, {}],
  ['without any data opens nothing', null, home, {}],
])('a tap on a banner %s', (_, item, page, query) => {
  openBannerItem(item)
  expect(opened()).toEqual([page, query])
})

it.each([
  [{ uid: '15' }, true, ['user-profile', { id: '15', tab: 'community' }]],
  [{ user_id: 0, user: { id: 9 } }, true, ['user-profile', { id: '9', tab: 'community' }]],
  [{ user_id: '0', author_id: 7 }, true, ['user-profile', { id: '7', tab: 'community' }]],
  [{ user: { id: 0 } }, false, [home, {}]],
  [{ user_id: 'x&tab=1' }, false, [home, {}]],
  [undefined, false, [home, {}]],
])(
  'a tap on an author opens the profile only if the data contains a valid user ID (data: %j, profile opened: %s)',
  (item, found, page) => {
    expect(openUserProfile(item, { tab: 'community' })).toBe(found)
    expect(opened()).toEqual(page)
  },
)

it.each([
  [
    'a picture from the service is loaded from the server that the app uses',
    'uploads/a.png',
    'http://10.0.0.1:9000/uploads/a.png',
  ],
  [
    'a picture from the service is loaded from the same server if its path begins with a slash',
    '/uploads/a.png',
    'http://10.0.0.1:9000/uploads/a.png',
  ],
  ['a picture that is part of the app is not loaded from the server', '/static/a.png', '/static/a.png'],
  ['a picture on another server is loaded from there', '//cdn.example/a.png', '//cdn.example/a.png'],
  ['a picture that the app has in memory is not loaded from the server', 'blob:x', 'blob:x'],
  ['a number instead of the address of a picture is ignored', 5, ''],
])('%s', (_, path, address) => expect(resolveAssetUrl(path)).toBe(address))

it('pictures of articles and worlds come from the public website, even if the app uses another server', () =>
  expect(worldAssetUrl('uploads/a.png')).toBe(`${site}/uploads/a.png`))
