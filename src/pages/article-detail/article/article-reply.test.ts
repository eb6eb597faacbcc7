import { expect, it } from 'vitest'
import type { ApiReply } from '@/api/records/reply'
import { articleIn } from './article-reply'

const article = { id: 7, title: '开篇', content: '<p>雨</p>' }

it.each([
  [{ success: true, data: article }, 7],
  [{ code: 200, data: article }, 7],
  [{ code: 0, article }, 7],
  [{ code: 200, ...article }, 7],
  [article, 7],
  [{ code: 500, ...article }, 7],
  [{ success: false, msg: '文章已下架' }, undefined],
  [{ code: 404, data: article }, undefined],
  [{ success: true, data: [] }, undefined],
  [[article], undefined],
])('the article that is read from the reply %j has the id %s (undefined: no article is found)', (reply, id) =>
  expect(articleIn(reply as ApiReply)?.id).toBe(id),
)
