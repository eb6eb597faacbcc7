import { reactive, ref, shallowRef } from 'vue'
import { outcomeOf } from '@/api/outcomes'
import type { MallAddress, MallGoods, PointsReply } from '@/api/records/points-mall'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, readableReason, recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readAddress } from '../addresses/full-address'
import { pointsMallGet } from '../requests'

/**
 * The sheet with the details of the goods that the user has tapped last. `onPoints` receives the user's points, which
 * the service sends with the details.
 */
export function useGoodsDetail(onPoints: (data: PointsReply) => void) {
  const detail = shallowRef<MallGoods>()
  const isOpen = ref(false)
  const loadingId = ref<Id>()
  /** The id of the selected delivery address, or 0 if none is selected. */
  const addressId = ref<Id>(0)
  const ifNewest = useNewestRequest()

  function setDetail(data: Record<string, any>) {
    onPoints(data)
    const goods: MallGoods = recordOrEmpty(data.detail ?? data.goods ?? data) as MallGoods
    const addresses = listOrEmpty<MallAddress>(goods.addresses).map(readAddress)
    const isAddressListed = addresses.some(({ id }) => isSameId(id, addressId.value))
    if (!isAddressListed)
      addressId.value = (addresses.find(({ is_default }) => is_default) ?? addresses[0])?.id ?? 0
    detail.value = { ...goods, addresses }
  }

  async function open({ id }: MallGoods) {
    loadingId.value = id
    const reply = await ifNewest(outcomeOf(pointsMallGet('goods_detail', { id })))
    if (reply === undefined) return
    loadingId.value = undefined
    if (isSuccess(reply)) {
      addressId.value = 0
      setDetail(reply.data)
      isOpen.value = true
    } else if (hasLoginToken()) void showAlert(readableReason(reply) || '商品详情加载失败')
  }

  /**
   * Loads the details again if the sheet is open. Used when the user could not get the goods, since they may have
   * sold out.
   */
  async function refresh() {
    if (!isOpen.value || loadingId.value !== undefined) return
    const reply = await ifNewest(pointsMallGet('goods_detail', { id: detail.value?.id }).catch(() => null))
    if (isSuccess(reply)) setDetail(reply!.data)
  }

  return reactive({ detail, isOpen, loadingId, addressId, open, refresh })
}
