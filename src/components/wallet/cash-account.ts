import { api } from '@/api'
import type { BankCard } from '@/api/records/wallet'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'

/** The money that the user can withdraw, in yuan. The service may send it as a text. */
export const useCashBalance = () => useRemoteValue(api.getBalance, (data) => recordOrEmpty(data).balance ?? 0)

export const useBankCards = () => useRemoteValue(api.getBankCards, (data) => listOrEmpty<BankCard>(data))

export const defaultCard = (cards: BankCard[]) => cards.find(({ is_default }) => Number(is_default))
