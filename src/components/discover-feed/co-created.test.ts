import { expect, test } from 'vitest'
import { toDiscoverItem } from './co-created'

test('the card of a shared work shows the popularity from the field `heat_score` if the field `heat` is empty', () => {
  const record = { id: 7, heat: '', heat_score: '37', like_count: '12', portrait_url: '/a.png', name: '沈渡' }
  expect(toDiscoverItem(record, 'character')).toMatchObject({
    cover: '/a.png',
    title: '沈渡',
    summary: '',
    author: { id: 0, name: '墨友', avatar: '' },
    stats: { heat: 37, likes: 12 },
  })
  const shared = { id: 8, heat: 0, heat_score: 9, title: '归舟', author: { name: '用户_138' }, user_id: 2 }
  expect(toDiscoverItem(shared, 'comic')).toMatchObject({
    content_type: 'comic',
    author: { id: 2, name: '墨友' },
    stats: { heat: 0 },
  })
})
