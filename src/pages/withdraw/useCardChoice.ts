import { computed, ref, watch } from 'vue'
import type { Id } from '@/api/records/reply'
import type { BankCard } from '@/api/records/wallet'
import { isSameId } from '@/api/replies'
import { defaultCard, useBankCards } from '@/components/wallet/cash-account'
import { showActionSheet, showToast } from '@/platform/dialogs'

/**
 * The bank card that receives the money. At first this is the default card, and the user can choose another one.
 *
 * If the user later makes another card the default, that card is chosen, but not while `isFormLocked` returns true.
 * If the chosen card was deleted, the default card is always chosen.
 */
export function useCardChoice(isFormLocked: () => boolean) {
  const { value: cards, failed, load } = useBankCards()
  const chosenId = ref<Id>()
  const card = computed(() => cards.value?.find(({ id }) => isSameId(id, chosenId.value)))

  let lastDefaultId: Id | undefined
  watch(cards, (list = []) => {
    const defaultId = defaultCard(list)?.id
    if (!defaultId || (card.value && (isFormLocked() || isSameId(defaultId, lastDefaultId)))) return
    chosenId.value = lastDefaultId = defaultId
  })

  const labelOf = ({ bank_name, card_number, card_holder }: BankCard) =>
    [bank_name, card_number, card_holder].join(' ')
  const cardText = computed(() => {
    if (card.value) return labelOf(card.value)
    return failed.value && !cards.value ? '加载失败，点击重试' : '请选择银行卡'
  })

  async function chooseCard() {
    if (!cards.value) return load()
    const list = cards.value
    if (!list.length) return showToast('还没有银行卡，请先绑定')
    const index = await showActionSheet({ title: '选择银行卡', items: list.map(labelOf) })
    if (index !== null) chosenId.value = list[index].id
  }

  return { card, cardText, load, chooseCard }
}
