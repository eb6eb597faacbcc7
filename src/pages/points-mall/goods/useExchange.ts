import { ref } from 'vue'
import type { MallGoods, MallOrder } from '@/api/records/points-mall'
import type { Id } from '@/api/records/reply'
import { useSpending } from '@/components/wallet/useSpending'
import { readListPage } from '@/composables/list-page'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { listFinder } from '@/shell/plain-endpoint'
import { pointsMallGet, pointsMallPost } from '../requests'
import { isPhysical } from './goods-texts'

/**
 * Loads the ids of the latest orders. When the user gets goods for points, the service creates an order. So if its
 * reply was lost, a new id proves that the user has got the goods.
 */
async function loadOrderIds() {
  const reply = await pointsMallGet('my_orders', { page: 1, limit: 20 })
  return readListPage<MallOrder>(reply, listFinder('orders')).rows.map(({ id }) => String(id))
}

/**
 * Exchanges points for goods. Only one exchange can run at a time, even if the user leaves the mall and comes back.
 */
export function useExchange() {
  const { busy, spend } = useSpending<{ goods_id: Id; address_id?: Id }>({
    storageName: 'sent_mall_exchange',
    send: (body) => pointsMallPost('exchange', body),
    loadRecordIds: loadOrderIds,
    texts: {
      successText: ({ msg }) => msg || '兑换成功',
      refusalText: '兑换失败',
      noReplyText: '兑换失败，请稍后重试',
      unknownOutcomeText: '网络中断，请先查看我的订单，避免重复兑换',
      earlierSuccessText: '上一笔兑换已成功，请在我的订单中查看',
    },
  })
  const isConfirming = ref(false)

  /**
   * Asks whether the user wants to spend points on the goods. If the user has too few points, or has chosen no
   * address for goods that are sent by post, says so instead.
   */
  async function confirmExchange(goods: MallGoods, addressId: Id, points?: number) {
    if (busy.value || isConfirming.value) return false
    const obstacle =
      Number(goods.points_cost) > Number(points)
        ? '积分不足'
        : isPhysical(goods) && !addressId && '请选择收货地址'
    if (obstacle) return void showAlert(obstacle)
    isConfirming.value = true
    const isSure = await showConfirm(`确认使用 ${goods.points_cost} 积分兑换「${goods.name}」？`)
    isConfirming.value = false
    return isSure
  }

  const exchange = (goods: MallGoods, addressId: Id) =>
    spend({ goods_id: goods.id, ...(isPhysical(goods) && { address_id: addressId }) })

  return { busy, confirmExchange, exchange }
}
