/*
 * Answers the requests of the points mall, where users exchange points for goods. Goods are listed
 * with flags computed for the current user, and addresses are looked up through `ownAddress`,
 * which accepts only the user's own. `exchange` brings both together: it checks the goods, the
 * limit and the address, takes the points, updates the supply and stores an order.
 */
import type { MallAddress } from '../../../src/api/records/points-mall.ts'
import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { ownedBy } from '../../money/money.ts'
import { changePoints, creatorOf } from '../creators.ts'
import type { GoodsRow } from '../rows.ts'

/**
 * Rows are sorted by ascending key, so the keys for a descending order are negative. Higher ids
 * are newer.
 */
const sortKeys: Record<string, (row: GoodsRow) => number> = {
  price_asc: ({ points_cost }) => points_cost,
  price_desc: ({ points_cost }) => -points_cost,
  hot: ({ exchanged_count = 0 }) => -exchanged_count,
  new: ({ id }) => -id,
}

/**
 * Physical goods run out when no stock is left. Other goods run out when the exchanges reach
 * `total_supply`, where 0 means no limit: with a supply of 50, the 50th exchange is the last.
 */
const isSoldOut = ({ goods_type, stock = 0, total_supply = 0, exchanged_count = 0 }: GoodsRow) =>
  goods_type === 'physical' ? stock <= 0 : total_supply > 0 && exchanged_count >= total_supply

const goodsView = (call: Call, row: GoodsRow) => {
  // `can_exchange` covers supply and points only. The limit per user is checked in `exchange`.
  const sold_out = isSoldOut(row)
  return { ...row, sold_out, can_exchange: !sold_out && row.points_cost <= creatorOf(call).points }
}

const addressesOf = ({ store, user }: Call) => ownedBy(store.mallAddresses, user).reverse()

/**
 * Returns the stored row itself, so changes to it are kept. An address of another user is refused
 * like one that does not exist.
 */
function ownAddress(call: Call, id: unknown) {
  const address = call.store.mallAddresses[String(id)]
  if (address?.user_id !== call.user.id) throw new Refusal('收货地址不存在')
  return address
}

function goodsOf({ store }: Call, id: unknown) {
  const goods = store.mallGoods[String(id)]
  if (!goods) throw new Refusal('商品已下架')
  return goods
}

/**
 * Clears the mark on the user's other addresses, so at most one is the default. The id must belong
 * to the user, or no default would be left.
 */
const makeDefault = (call: Call, id: number) =>
  addressesOf(call).forEach((address) => (address.is_default = address.id === id ? 1 : 0))

export const pointsMall: Endpoint = {
  goods_filters: (call) => ok({ points: creatorOf(call).points, tags: ['限定妆造', '限定奇遇', '案头'] }),

  goods_list: (call) => {
    const { type, price_range, tag, sort } = call.query
    // A range such as `100-500` includes both ends. Without one, `Number` turns the text
    // `Infinity` into a limit that no price exceeds.
    const [minPoints, maxPoints] = (price_range || '0-Infinity').split('-').map(Number)
    // An unknown order gives all rows the same key, and the stable sort leaves them in the order
    // of their ids.
    const sortKeyOf = sortKeys[sort] ?? (() => 0)
    const rows = rowsOf(call.store.mallGoods)
      .filter(
        (row) =>
          (!type || row.goods_type === type) &&
          (!tag || [row.category_tag, row.goods_type_text].includes(tag)) &&
          row.points_cost >= minPoints &&
          row.points_cost <= maxPoints,
      )
      .sort((one, other) => sortKeyOf(one) - sortKeyOf(other))
    const goods = pageOf(rows, call.query).list.map((row) => goodsView(call, row))
    return ok({ points: creatorOf(call).points, goods })
  },

  goods_detail: (call) => {
    const row = goodsOf(call, call.query.id)
    const addresses = row.goods_type === 'physical' ? addressesOf(call) : undefined
    return ok({ points: creatorOf(call).points, detail: { ...goodsView(call, row), addresses } })
  },

  my_orders: ({ store, user, query }) => ok({ orders: pageOf(ownedBy(store.mallOrders, user), query).list }),

  address_list: (call) => ok({ addresses: addressesOf(call) }),

  address_save: (call) => {
    const { store, user, body } = call
    required(body.receiver, '请填写收货人')
    const { id, receiver, phone, province, city, district, detail } = body as MallAddress
    // Only these fields are taken from the body, so it cannot set the owner of the address.
    const fields = { receiver, phone, province, city, district, detail }
    // A missing id or 0 adds an address, any other number changes an existing one.
    const address = Number(id)
      ? Object.assign(ownAddress(call, id), fields)
      : addRow(store.mallAddresses, { ...fields, user_id: user.id, is_default: 0 })
    if (Number(body.is_default)) makeDefault(call, address.id)
    else address.is_default = 0
    return ok(undefined, '保存成功')
  },

  address_set_default: (call) => {
    makeDefault(call, ownAddress(call, call.body.id).id)
    return ok()
  },

  address_delete: (call) => {
    delete call.store.mallAddresses[ownAddress(call, call.body.id).id]
    return ok()
  },

  exchange: (call) => {
    const { store, user, body } = call
    const goods = goodsOf(call, body.goods_id)
    const isShipped = goods.goods_type === 'physical'
    if (isSoldOut(goods)) throw new Refusal('商品已兑完')
    const exchangedCount = ownedBy(store.mallOrders, user).filter(
      ({ goods_id }) => goods_id === goods.id,
    ).length
    if (goods.per_user_limit && exchangedCount >= goods.per_user_limit)
      throw new Refusal(`每人限兑 ${goods.per_user_limit} 件`)
    // A copy, because `address_save` changes the stored row in place and the order must keep the
    // address it was made with.
    const address = isShipped ? { ...ownAddress(call, body.address_id) } : null
    // Comes after all checks and before the other changes. If it throws, neither supply nor orders
    // have changed.
    changePoints(call, -goods.points_cost, '积分商城兑换', goods.name)
    // Each branch updates the number that `isSoldOut` reads for this type of goods.
    if (isShipped) goods.stock!--
    else goods.exchanged_count = (goods.exchanged_count ?? 0) + 1
    if (goods.style_id)
      store.ownStyles.push({ user_id: user.id, style_id: goods.style_id, source_name: '积分商城' })
    const { id } = addRow(store.mallOrders, {
      user_id: user.id,
      goods_id: goods.id,
      goods_name: goods.name,
      status: isShipped ? 1 : 3,
      status_text: isShipped ? '待发货' : '已发放',
      order_no: '',
      points_cost: goods.points_cost,
      created_at: timeText(),
      address,
    })
    // The order number contains the row's id, which is known only after `addRow`. For row 7 it is
    // `JF`, the 14 digits of the time, and 7, so two orders in the same second still differ.
    store.mallOrders[id].order_no = `JF${timeText().replace(/\D/g, '')}${id}`
    return ok({ points: creatorOf(call).points }, '兑换成功')
  },
}
