import { computed, reactive } from 'vue'
import { readUser } from '@/shell/session'

/** By user. The way to a new card may close the page, and the amount is there when it opens again. */
const amounts = reactive<Record<string, string>>({})

export function useTypedAmount() {
  const user = String(readUser()?.id ?? '')
  return computed({
    get: () => amounts[user] ?? '',
    set: (typed) => void (amounts[user] = typed),
  })
}
