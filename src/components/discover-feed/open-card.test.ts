import { beforeEach, expect, test, vi } from 'vitest'
import type { DiscoverFeedItem } from '@/api/records/discover-feed'
import { definePages, pageStack } from '@/platform/pages'
import { pageTable } from '@/shell/page-table'
import { openAuthor, openCard } from './open-card'

definePages(pageTable, {})
beforeEach(() => void pageStack.splice(0))

const opened = () =>
  vi.waitFor(() => {
    const { entry, query } = pageStack[0]
    return [entry.path.split('/')[1], query]
  })

test.each<[string, Partial<DiscoverFeedItem>, string, object]>([
  ['a comic opens the comic', { content_type: 'comic' }, 'story-detail', { id: '5' }],
  [
    'a moment opens the moment if its character is unknown',
    { content_type: 'moment' },
    'moment-detail',
    { id: '5' },
  ],
  [
    'a moment opens the page of the character who posted it',
    { content_type: 'moment', character: { id: 3 } },
    'character-detail',
    { id: '3' },
  ],
  [
    'a recommendation that links to an article opens the article',
    { content_type: 'recommend_pin', link_url: '/article/24' },
    'article-detail',
    { id: '24' },
  ],
  [
    'a recommended article opens inside the app, even if its link leads to a website',
    { content_type: 'recommend_pin', link_url: 'https://example.com/a/24', target_type: 'article' },
    'article-detail',
    { id: '24' },
  ],
  [
    'a recommendation that links to a website opens the website',
    { content_type: 'recommend_pin', link_url: 'https://example.com/a' },
    'webview',
    { url: 'https://example.com/a' },
  ],
  [
    'a recommendation that links to a page of the app opens this page',
    { content_type: 'recommend_pin', link_url: 'pages/invite/invite' },
    'invite',
    {},
  ],
])('in the discover feed, a tap on %s', async (_, item, page, query) => {
  openCard({ content_type: '', content_id: 5, ...item })
  expect(await opened()).toEqual([page, query])
})

test.each<[string, Partial<DiscoverFeedItem>, string, object]>([
  [
    'an article opens the page with the works of this author',
    { content_type: 'article' },
    'creator-profile',
    { id: '9' },
  ],
  ['a world opens the user page of this author', { content_type: 'world' }, 'user-profile', { id: '9' }],
  [
    'a moment opens the page of the character who posted it',
    { content_type: 'moment', character_id: '3' },
    'character-detail',
    { id: '3' },
  ],
])('in the discover feed, a tap on the author of %s', async (_, item, page, query) => {
  openAuthor({ content_type: '', content_id: 5, author: { id: 9 }, ...item })
  expect(await opened()).toEqual([page, query])
})
