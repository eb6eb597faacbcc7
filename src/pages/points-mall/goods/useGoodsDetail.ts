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

/** The goods that are looked at: those that were tapped last. */
export function useGoodsDetail(onPoints: (data: PointsReply) => void) {
  const detail = shallowRef<MallGoods>()
  const shows = ref(false)
  /** Still on its way. */
  const opening = ref<Id>()
  /** 0 for none. */
  const addressId = ref<Id>(0)
  const newest = useNewestRequest()

  function take(data: Record<string, any>) {
    onPoints(data)
    const goods: MallGoods = recordOrEmpty(data.detail ?? data.goods ?? data) as MallGoods
    const addresses = listOrEmpty<MallAddress>(goods.addresses).map(readAddress)
    const isThere = addresses.some(({ id }) => isSameId(id, addressId.value))
    if (!isThere) addressId.value = (addresses.find(({ is_default }) => is_default) ?? addresses[0])?.id ?? 0
    detail.value = { ...goods, addresses }
  }

  async function open({ id }: MallGoods) {
    opening.value = id
    const reply = await newest(outcomeOf(pointsMallGet('goods_detail', { id })))
    if (reply === undefined) return
    opening.value = undefined
    if (isSuccess(reply)) {
      addressId.value = 0
      take(reply.data)
      shows.value = true
    } else if (hasLoginToken()) void showAlert(readableReason(reply) || '商品详情加载失败')
  }

  /** What has changed under the open sheet, such as goods that have sold out. */
  async function refresh() {
    if (!shows.value || opening.value !== undefined) return
    const reply = await newest(pointsMallGet('goods_detail', { id: detail.value?.id }).catch(() => null))
    if (isSuccess(reply)) take(reply!.data)
  }

  return reactive({ detail, shows, opening, addressId, open, refresh })
}
