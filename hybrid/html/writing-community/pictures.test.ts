import { beforeEach, expect, it } from 'vitest'
import { prepareReplyData } from './assets'
import { writingIsPostImagePath, writingPostImageSources } from './post-pictures'
import { session } from './session'

const origin = 'https://service.example'
beforeEach(() => void (session.origin = origin))

const picture = (query: string) => `/api/writing_community.php?action=${query}`

it.each([
  ['the path of a picture in a post is accepted', picture('post_image&post=12&index=0'), true],
  ['the path of a picture in an answer is accepted', picture('answer_image&answer=3&index=1'), true],
  ['a picture path is rejected if the number of its post is 0', picture('post_image&post=0&index=0'), false],
  [
    'a picture path is rejected if the number of its post begins with 0',
    picture('post_image&post=012&index=0'),
    false,
  ],
  [
    'a picture path is rejected if it asks for the picture of a post, but has the number of an answer',
    picture('post_image&answer=3&index=0'),
    false,
  ],
  [
    'a picture path is rejected if it has an additional parameter',
    picture('post_image&post=12&index=0&x=1'),
    false,
  ],
  [
    'a picture path is rejected if it leads to the novels instead of the writing community',
    '/api/novel.php?action=post_image&post=12&index=0',
    false,
  ],
  ['a missing picture path is rejected', undefined, false],
])('%s', (_, path, isOne) => expect(writingIsPostImagePath(path)).toBe(isOne))

it('a post shows only pictures that were uploaded for posts, not those of other sites or folders', () => {
  const own = origin + picture('answer_image&answer=3&index=1')
  const images = [own, own.replace('service', 'elsewhere'), `${origin}/uploads/a.png`, 5]
  expect(writingPostImageSources({ images })).toEqual([own])
  expect(writingPostImageSources({ images: own })).toEqual([])
})

it('picture paths in a service reply become addresses that the app can load, but a text that looks like a path stays', () => {
  const path = picture('post_image&post=12&index=0')
  const reply = (from = '') => ({
    items: [
      { layout: { images: [from + path] }, author_avatar: `${from}/uploads/a.png` },
      { gift: '/images/writing-v2/gifts/red-pen.png', image: `${from}/images/writing-v2/banner.gif` },
      { body: '/uploads/a.png', image: 'https://elsewhere.example/a.png' },
    ],
  })
  const shown = reply(origin)
  shown.items[1]!.gift = '/static/writing-v2/gifts/red-pen.png'
  expect(prepareReplyData(reply())).toEqual(shown)
})

it('when the community reads a reply of the service, a list that arrived as an object becomes an array, but the gift catalogue stays an object', () => {
  const replies = { 0: { id: 1 }, 2: { id: 3 } }
  const gift_catalog = { 7: ['书签', 1, 1, 1, ''] }
  const reply = { replies, gift_catalog, reactions: null }
  expect(prepareReplyData(reply)).toEqual({ replies: Object.values(replies), gift_catalog })
})
