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

test.each<[Partial<DiscoverFeedItem>, string, object]>([
  [{ content_type: 'comic' }, 'story-detail', { id: '5' }],
  [{ content_type: 'moment' }, 'moment-detail', { id: '5' }],
  [{ content_type: 'moment', character: { id: 3 } }, 'character-detail', { id: '3' }],
  [{ content_type: 'recommend_pin', link_url: '/article/24' }, 'article-detail', { id: '24' }],
  [
    { content_type: 'recommend_pin', link_url: 'https://example.com/a/24', target_type: 'article' },
    'article-detail',
    { id: '24' },
  ],
  [
    { content_type: 'recommend_pin', link_url: 'https://example.com/a' },
    'webview',
    { url: 'https://example.com/a' },
  ],
  [{ content_type: 'recommend_pin', link_url: 'pages/invite/invite' }, 'invite', {}],
])(
  'a tap on a card of the discover feed opens what the card shows, and articles open inside the app: %j opens the page %s',
  async (item, page, query) => {
    openCard({ content_type: '', content_id: 5, ...item })
    expect(await opened()).toEqual([page, query])
  },
)

test.each<[Partial<DiscoverFeedItem>, string, object]>([
  [{ content_type: 'article' }, 'creator-profile', { id: '9' }],
  [{ content_type: 'world' }, 'user-profile', { id: '9' }],
  [{ content_type: 'moment', character_id: '3' }, 'character-detail', { id: '3' }],
])('tapping the author of the card %j of the discover feed opens the page %s', async (item, page, query) => {
  openAuthor({ content_type: '', content_id: 5, author: { id: 9 }, ...item })
  expect(await opened()).toEqual([page, query])
})
