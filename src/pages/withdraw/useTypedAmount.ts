import { computed, reactive } from 'vue'
import { readUser } from '@/shell/session'

/**
 * The amount that each user has typed, by user id. It is stored outside of the page, which may close while the user
 * binds a bank card.
 */
const amounts = reactive<Record<string, string>>({})

export function useTypedAmount() {
  const userId = String(readUser()?.id ?? '')
  return computed({
    get: () => amounts[userId] ?? '',
    set: (typed) => void (amounts[userId] = typed),
  })
}
