import { computed, ref, watch } from 'vue'
import type { Id } from '@/api/records/reply'
import type { BankCard } from '@/api/records/wallet'
import { isSameId } from '@/api/replies'
import { defaultCard, useBankCards } from '@/components/wallet/useAccount'
import { showActionSheet, showToast } from '@/platform/dialogs'

/** The card that is paid to: the default one, until the user takes another or has a new default. */
export function useCardChoice(isFixed: () => boolean) {
  const { value: cards, failed, load } = useBankCards()
  const chosen = ref<Id>()
  const card = computed(() => cards.value?.find(({ id }) => isSameId(id, chosen.value)))

  let offered: Id | undefined
  watch(cards, (list = []) => {
    const preferred = defaultCard(list)?.id
    if (!preferred || (card.value && (isFixed() || isSameId(preferred, offered)))) return
    chosen.value = offered = preferred
  })

  const labelOf = ({ bank_name, card_number, card_holder }: BankCard) =>
    [bank_name, card_number, card_holder].join(' ')
  const label = computed(() => {
    if (card.value) return labelOf(card.value)
    return failed.value && !cards.value ? '加载失败，点击重试' : '请选择银行卡'
  })

  async function choose() {
    if (!cards.value) return load()
    const list = cards.value
    if (!list.length) return showToast('还没有银行卡，请先绑定')
    const place = await showActionSheet({ title: '选择银行卡', items: list.map(labelOf) })
    if (place !== null) chosen.value = list[place].id
  }

  return { card, label, load, choose }
}
