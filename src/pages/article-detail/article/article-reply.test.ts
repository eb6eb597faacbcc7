import { expect, it } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { articleIn } from './article-reply'

const article = { id: 7, title: '开篇', content: '<p>雨</p>' }

it.each([
  ['is found in `data` if the reply reports success', { success: true, data: article }, 7],
  ['is found in `data` if the reply has the code 200', { code: 200, data: article }, 7],
  ['is found in `article` if the reply has the code 0', { code: 0, article }, 7],
  [
    'is found if its title and text stand next to the code 200, and not in `data`',
    { code: 200, ...article },
    7,
  ],
  ['is found if the reply consists only of the article', article, 7],
  [
    'is found despite an error code if its title and text stand next to this code, and not in `data`',
    { code: 500, ...article },
    7,
  ],
  ['is not found if the service says that it was removed', { success: false, msg: '文章已下架' }, undefined],
  ['in `data` is ignored if the reply has an error code', { code: 404, data: article }, undefined],
  ['is not found if `data` is an empty list', { success: true, data: [] }, undefined],
  ['is not found if the reply is a list instead of a single article', [article], undefined],
])('when the app looks for an article in the reply of the service, the article %s', (_, reply, id) =>
  expect(articleIn(reply as ApiReply)?.id).toBe(id),
)
