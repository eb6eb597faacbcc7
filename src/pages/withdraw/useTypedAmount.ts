import { computed, reactive } from 'vue'
import { readUser } from '@/shell/session'

/**
 * The amount that each user has typed, by user id. It is stored outside of the page, which may close while the user
 * binds a bank card.
 */
const amounts = reactive<Record<string, string>>({})

export function useTypedAmount() {
  const user = String(readUser()?.id ?? '')
  return computed({
    get: () => amounts[user] ?? '',
    set: (typed) => void (amounts[user] = typed),
  })
}
