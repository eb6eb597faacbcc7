import { expect, it } from 'vitest'
import { estimateOf, preDeductionNote, preDeductionOf } from './cost'

it.each([
  [1000, false, 1000, '（输入不超过 1000 字，按 1000 字包预扣）'],
  [1001, false, 2001, '（输入 1001 字 + AI 回复押金 1000 字）'],
  [0, true, 1000, '（图片按 1000 字计费 + 描述 0 字 + AI 回复押金 1000 字）'],
  [5, true, 2005, '（图片按 1000 字计费 + 描述 5 字 + AI 回复押金 1000 字）'],
])('%i characters, picture %s: %i are held back', (length, hasPicture, held, note) => {
  const text = '字'.repeat(length)
  expect(preDeductionOf(estimateOf(text, hasPicture))).toBe(held)
  expect(preDeductionNote(text, hasPicture)).toBe(note)
})
