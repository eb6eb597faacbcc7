import { Hono } from 'hono'
import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { completeOrder } from './orders.ts'

/**
 * Replaces Alipay in the local service. An order that costs something counts as paid only after a request to `/pay`.
 */
export function cashierRoutes(state: { store: Store }) {
  const routes = new Hono()

  routes.post('/pay', async (context) => {
    const { order: numberOrPayInfo } = await context.req.json()
    const order = rowsOf(state.store.orders).find(
      ({ order_no, pay_info }) => order_no === numberOrPayInfo || pay_info === numberOrPayInfo,
    )
    if (!order || order.status === 'closed') return context.json({ error: 'no such order' }, 400)
    completeOrder(state.store, order)
    return context.json({ ok: true })
  })

  routes.get('/cashier', (context) => context.html(cashierPage))
  return routes
}

const cashierPage = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>网页收银台</title>
<body style="margin: 0; padding: 48px 20px; font: 15px/1.9 sans-serif; text-align: center">
<h1 style="font-size: 20px">网页收银台</h1>
<button style="padding: 10px 32px" onclick="pay()">确认付款</button>
<script>
  async function pay() {
    const order = new URLSearchParams(location.search).get('order')
    const { ok } = await fetch('/__service/pay', { method: 'POST', body: JSON.stringify({ order }) })
    document.querySelector('button').outerHTML = ok ? '付款成功，请返回应用' : '订单已关闭'
  }
</script>
</body>
</html>`
