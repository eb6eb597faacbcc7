import { expect, it } from 'vitest'
import { ref } from 'vue'
import { inputCost, reservationNote, reservedCredits } from './cost'
import { useCostQuestion } from './useCostQuestion'

it.each([
  [
    '1000 credits are held back for a text of 1000 characters',
    1000,
    false,
    1000,
    '（输入不超过 1000 字，按 1000 字包预扣）',
  ],
  [
    '2001 credits are held back for a text of 1001 characters',
    1001,
    false,
    2001,
    '（输入 1001 字 + AI 回复押金 1000 字）',
  ],
  [
    '1000 credits are held back for an image without a text',
    0,
    true,
    1000,
    '（图片按 1000 字计费 + 描述 0 字 + AI 回复押金 1000 字）',
  ],
  [
    '2005 credits are held back for an image with a text of 5 characters',
    5,
    true,
    2005,
    '（图片按 1000 字计费 + 描述 5 字 + AI 回复押金 1000 字）',
  ],
])('until the reply to a chat message arrives, %s', (_, length, hasImage, credits, note) => {
  const text = '字'.repeat(length)
  expect(reservedCredits(inputCost(text, hasImage))).toBe(credits)
  expect(reservationNote(text, hasImage)).toBe(note)
})

it('if the app asks about the cost of a second message, the first one counts as declined', async () => {
  const { question, confirmCost } = useCostQuestion({ chatSession: ref({}) })
  const answers = [confirmCost('在吗？'), confirmCost('短一点')]
  question.value!.answer(true)
  expect(await Promise.all(answers)).toEqual([false, true])
  expect(question.value).toBeUndefined()
})
