import { expect, it } from 'vitest'
import { readCategories } from './categories'

const plain = (name: string) => ({ name, count: 0 })

it.each([
  [
    'the categories if the service sends only their names',
    ['悬疑', '古言'],
    [
      { ...plain('悬疑'), children: [] },
      { ...plain('古言'), children: [] },
    ],
  ],
  [
    'the categories, their subcategories and the number of stories in each if the service sends a list',
    [{ name: '悬疑', count: '4', children: ['群像', { name: '治愈', count: 2 }] }],
    [{ name: '悬疑', count: 4, children: [plain('群像'), { name: '治愈', count: 2 }] }],
  ],
  [
    'the categories and their subcategories if the service sends an object with the categories as its keys',
    { 悬疑: ['群像'], 古言: [{ name: '治愈', count: 2 }] },
    [
      { ...plain('悬疑'), children: [plain('群像')] },
      { ...plain('古言'), children: [{ name: '治愈', count: 2 }] },
    ],
  ],
  ['no categories if the service sends an empty list', [], []],
  ['no categories if the service sends nothing', undefined, []],
])('the filter for stories offers %s', (_, sent, expected) => expect(readCategories(sent)).toEqual(expected))
