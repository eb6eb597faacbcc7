import { expect, it } from 'vitest'
import { readCategories } from './categories'

const plain = (name: string) => ({ name, count: 0 })

it.each([
  [
    ['悬疑', '古言'],
    [
      { ...plain('悬疑'), children: [] },
      { ...plain('古言'), children: [] },
    ],
  ],
  [
    [{ name: '悬疑', count: '4', children: ['群像', { name: '治愈', count: 2 }] }],
    [{ name: '悬疑', count: 4, children: [plain('群像'), { name: '治愈', count: 2 }] }],
  ],
  [
    { 悬疑: ['群像'], 古言: [{ name: '治愈', count: 2 }] },
    [
      { ...plain('悬疑'), children: [plain('群像')] },
      { ...plain('古言'), children: [{ name: '治愈', count: 2 }] },
    ],
  ],
  [[], []],
  [undefined, []],
])(
  '`readCategories` reads the story categories from %j, and returns an empty list if there are none',
  (sent, expected) => expect(readCategories(sent)).toEqual(expected),
)
