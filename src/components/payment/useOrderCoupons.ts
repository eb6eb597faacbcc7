import { computed, reactive, ref } from 'vue'
import type { UserCoupon } from '@/api/records/coupon'
import type { Id } from '@/api/records/reply'
import { isSameId, numberOrZero } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { getStorage, removeStorage } from '@/platform/storage'
import { couponsIn, getCoupons, isExpired, couponWithLargestDiscount, priceWith } from './coupons'
import type { OrderItem } from './order-api'

/** Under this key, the wallet stores the id of the coupon that the user wants to use for the next purchase. */
const walletCouponKey = 'pending_coupon_id'

function takeWalletCouponId(): number {
  const id = numberOrZero(getStorage(walletCouponKey))
  if (id) removeStorage(walletCouponKey)
  return id
}

/**
 * The coupons that can be used for the purchase in the payment sheet. The user can choose one of them. `amountDue` is the
 * price that is left to pay.
 */
export function useOrderCoupons(item: () => OrderItem, isOpen: () => boolean) {
  const price = () => numberOrZero(item().goods.price)
  const list = reactive(
    usePagedList<UserCoupon>(() => getCoupons(item().type, item().goods.price), {
      readRows: couponsIn,
      pageSize: Infinity,
    }),
  )
  /** 0 if the user pays without a coupon. */
  const chosenId = ref<Id>(0)
  const chosen = computed(() => list.rows.find(({ id }) => isSameId(id, chosenId.value)))
  const amountDue = computed(() => (chosen.value ? priceWith(chosen.value, price()) : price()))

  const chooseBest = () => void (chosenId.value = couponWithLargestDiscount(list.rows, price())?.id ?? 0)

  async function load() {
    const loadedItem = item()
    chosenId.value = 0
    await list.clearAndReload()
    if (item() !== loadedItem || !isOpen() || list.error || loadedItem.type === 'chirp') return
    const walletCouponId = takeWalletCouponId()
    if (list.rows.some(({ id }) => isSameId(id, walletCouponId))) chosenId.value = walletCouponId
    else chooseBest()
  }

  /**
   * Loads the coupons again after the service has refused an order: the chosen coupon may have been used for another
   * order. If it is still valid, it stays chosen.
   */
  async function reloadAndKeepChoice() {
    const previouslyChosen = chosen.value
    if (!previouslyChosen) return
    await load()
    if (list.rows.some(({ id }) => isSameId(id, previouslyChosen.id))) chosenId.value = previouslyChosen.id
  }

  /**
   * Call this right before the payment. If the chosen coupon has expired, replaces it by the best remaining coupon,
   * or by none. Then returns true, because the user has to see the new price before paying.
   */
  function replaceExpiredChoice() {
    const isChosenExpired = chosen.value !== undefined && isExpired(chosen.value)
    if (!isChosenExpired) return false
    list.rows.filter((coupon) => isExpired(coupon)).forEach(list.removeRow)
    chooseBest()
    return true
  }

  return { list, chosenId, chosen, amountDue, load, reloadAndKeepChoice, replaceExpiredChoice }
}
