import { computed, reactive, ref } from 'vue'
import type { UserCoupon } from '@/api/records/coupon'
import type { Id } from '@/api/records/reply'
import { isSameId, numberOrZero } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { getStorage, removeStorage } from '@/platform/storage'
import { couponsIn, getCoupons, isExpired, largestDiscount, priceWith } from './coupons'
import type { Sale } from './order-api'

/** The wallet leaves here which coupon its owner wants to use. */
const wishKey = 'pending_coupon_id'

function takeWish(): number {
  const id = numberOrZero(getStorage(wishKey))
  if (id) removeStorage(wishKey)
  return id
}

/** The coupons for one order, of which at most one is chosen, and what they leave to pay. */
export function useOrderCoupons(sale: () => Sale, isOpen: () => boolean) {
  const price = () => numberOrZero(sale().goods.price)
  const list = reactive(
    usePagedList<UserCoupon>(() => getCoupons(sale().type, sale().goods.price), {
      rows: couponsIn,
      pageSize: Infinity,
    }),
  )
  /** 0: none. */
  const chosenId = ref<Id>(0)
  const chosen = computed(() => list.rows.find(({ id }) => isSameId(id, chosenId.value)))
  const due = computed(() => (chosen.value ? priceWith(chosen.value, price()) : price()))

  const chooseBest = () => void (chosenId.value = largestDiscount(list.rows, price())?.id ?? 0)

  async function load() {
    const own = sale()
    chosenId.value = 0
    await list.clearAndReload()
    if (sale() !== own || !isOpen() || list.error || own.type === 'chirp') return
    const wish = takeWish()
    if (list.rows.some(({ id }) => isSameId(id, wish))) chosenId.value = wish
    else chooseBest()
  }

  /** Another order may have used one up. */
  async function renew() {
    const before = chosen.value
    if (!before) return
    await load()
    if (list.rows.some(({ id }) => isSameId(id, before.id))) chosenId.value = before.id
  }

  /** A coupon may end while the sheet is open: then another price is shown before anything is paid. */
  function dropEnded() {
    const hasEnded = chosen.value !== undefined && isExpired(chosen.value)
    if (!hasEnded) return false
    list.rows.filter((coupon) => isExpired(coupon)).forEach(list.remove)
    chooseBest()
    return true
  }

  return { list, chosenId, chosen, due, load, renew, dropEnded }
}
