import { expect, test } from 'vitest'
import { cardsAsText, readReview, mainPointOf } from './advice'
import { parseResultCards } from './read-cards'

const review = (text: string, isSplit = false) => {
  const { hasNoProblems, summary, advice } = readReview(parseResultCards(text), text, isSplit)
  return [hasNoProblems, summary.map(({ text }) => text).join(), advice.map(({ title }) => title)]
}

test.each<[string, string, boolean, unknown[]]>([
  [
    'the sentence "no obvious problems were found" means that the passage has no problems',
    '本段未发现明显问题。',
    false,
    [true, '', ['']],
  ],
  [
    'the sentence "the selected text has no problems" means that the passage has no problems',
    '选中的文字 没有问题',
    false,
    [true, '', ['']],
  ],
  [
    'a sentence that only begins with "no problems" does not mean that the passage has none',
    '没有问题是不可能的',
    false,
    [false, '', ['']],
  ],
  [
    'a verdict that the service sends without any advice means that the passage has no problems',
    '# 审查结论\n很稳',
    true,
    [true, '很稳', []],
  ],
  [
    'the passage may still have problems if the app finds no advice in a review that was sent as one long text',
    '# 审查结论\n很稳',
    false,
    [false, '很稳', []],
  ],
  [
    'the overall verdict is separated from the advice for single sentences',
    '# 总评\n偏慢\n# 1. 开头\n原文：他走\n建议：删',
    false,
    [false, '偏慢', ['1. 开头']],
  ],
  [
    'the text before the first heading is the verdict',
    '整体可用\n# 开头\n太长',
    false,
    [false, '整体可用', ['开头']],
  ],
  ['advice is also found if there is no verdict', '# 开头\n太长', false, [false, '', ['开头']]],
])('in the AI review of a selected passage, %s', (_, text, isSplit, expected) => {
  expect(review(text, isSplit)).toEqual(expected)
})

test('the summary of a piece of advice is its main point, in one line', () => {
  const card = (...paragraphs: [string, string][]) => ({
    title: '',
    paragraphs: paragraphs.map(([label, text]) => ({ label, text })),
  })
  expect(mainPointOf(card(['冲突', ''], ['代价', '失去 \n 盟友'], ['核心思路', '退让']))).toBe('退让')
  expect(mainPointOf(card(['冲突', ''], ['代价', '失去 \n 盟友']))).toBe('失去 盟友')
  expect(mainPointOf(card(['', '🌧'.repeat(93)]))).toBe(`${'🌧'.repeat(92)}…`)
})

test('copied advice has a colon after a label, but not after the number of a list item', () =>
  expect(cardsAsText(parseResultCards('# 要点\n1. 急递铺每十里一铺\n2. 马匹：每站换乘'))).toBe(
    '要点\n1. 急递铺每十里一铺\n2. 马匹：每站换乘',
  ))
