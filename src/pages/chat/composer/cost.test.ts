import { expect, it } from 'vitest'
import { inputCost, reservationNote, reservedCredits } from './cost'

it.each([
  [1000, false, 1000, '（输入不超过 1000 字，按 1000 字包预扣）'],
  [1001, false, 2001, '（输入 1001 字 + AI 回复押金 1000 字）'],
  [0, true, 1000, '（图片按 1000 字计费 + 描述 0 字 + AI 回复押金 1000 字）'],
  [5, true, 2005, '（图片按 1000 字计费 + 描述 5 字 + AI 回复押金 1000 字）'],
])(
  'a message of %i characters (with an image: %s) reserves %i credits',
  (length, hasImage, credits, note) => {
    const text = '字'.repeat(length)
    expect(reservedCredits(inputCost(text, hasImage))).toBe(credits)
    expect(reservationNote(text, hasImage)).toBe(note)
  },
)
