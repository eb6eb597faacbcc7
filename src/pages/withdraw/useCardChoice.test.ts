import { effectScope, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import * as dialogs from '@/platform/dialogs'
import { useCardChoice } from './useCardChoice'

test('the chosen bank card stays chosen if the service sends its id as text the next time', async () => {
  const cards = [{ id: 1, is_default: 1 }, { id: 2 }]
  const answer = vi.spyOn(api, 'getBankCards').mockResolvedValue({ code: 200, data: cards })
  vi.spyOn(dialogs, 'showActionSheet').mockResolvedValue(1)
  const { card, load, chooseCard } = effectScope().run(() => useCardChoice(() => false))!
  await load()
  await chooseCard()
  answer.mockResolvedValue({ code: 200, data: cards.map((row) => ({ ...row, id: `${row.id}` })) })
  await load()
  await nextTick()
  expect(card.value?.id).toBe('2')
})

test('the default bank card is chosen even if the cards arrive while a withdrawal is already being sent', async () => {
  vi.spyOn(api, 'getBankCards').mockResolvedValue({ code: 200, data: [{ id: 1 }, { id: 2, is_default: 1 }] })
  const { card, load } = effectScope().run(() => useCardChoice(() => true))!
  await load()
  await nextTick()
  expect(card.value?.id).toBe(2)
})
