import { expect, test } from 'vitest'
import { readReview, mainPointOf } from './advice'
import { parseResultCards } from './read-cards'

const review = (text: string, isSplit = false) => {
  const { hasNoProblems, summary, advice } = readReview(parseResultCards(text), text, isSplit)
  return [hasNoProblems, summary.map(({ text }) => text).join(), advice.map(({ title }) => title)]
}

test.each<[string, boolean, unknown[]]>([
  ['本段未发现明显问题。', false, [true, '', ['']]],
  ['选中的文字 没有问题', false, [true, '', ['']]],
  ['没有问题是不可能的', false, [false, '', ['']]],
  ['# 审查结论\n很稳', true, [true, '很稳', []]],
  ['# 审查结论\n很稳', false, [false, '很稳', []]],
  ['# 总评\n偏慢\n# 1. 开头\n原文：他走\n建议：删', false, [false, '偏慢', ['1. 开头']]],
  ['整体可用\n# 开头\n太长', false, [false, '整体可用', ['开头']]],
  ['# 开头\n太长', false, [false, '', ['开头']]],
])(
  '`readReview` finds the verdict and any pieces of advice in the AI review %j',
  (text, isSplit, expected) => {
    expect(review(text, isSplit)).toEqual(expected)
  },
)

test('the summary of a piece of advice is its main point, in one line', () => {
  const card = (...paragraphs: [string, string][]) => ({
    title: '',
    paragraphs: paragraphs.map(([label, text]) => ({ label, text })),
  })
  expect(mainPointOf(card(['冲突', ''], ['代价', '失去 \n 盟友'], ['核心思路', '退让']))).toBe('退让')
  expect(mainPointOf(card(['冲突', ''], ['代价', '失去 \n 盟友']))).toBe('失去 盟友')
  expect(mainPointOf(card(['', '🌧'.repeat(93)]))).toBe(`${'🌧'.repeat(92)}…`)
})
