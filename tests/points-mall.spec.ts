import type { Page } from '@playwright/test'
import { button, expect, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const file = 'points_mall.php'
const goods = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(name) })
const sheet = (page: Page) => page.getByRole('dialog', { name: '商品详情' })
const dismiss = (page: Page) => button(page, '我知道了').click()
const exchanges = async (service: Service) => (await service.requests(file, 'exchange')).length

const address = {
  id: 1,
  user_id: 1,
  receiver: '沈听澜',
  phone: '13800000000',
  province: '浙江省',
  city: '杭州市',
  district: '',
  detail: '渡口路18号',
  is_default: '1',
}

async function open(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/points-mall/points-mall')
}

/**
 * Opens the details of goods in the points mall. The user has a delivery address, and enough points for the default
 * goods.
 */
async function openGoods(page: Page, service: Service, name = '渡口灯笼') {
  await service.set('mallAddresses.1', address)
  await open(page, service)
  await goods(page, name).click()
  await expect(sheet(page)).toContainText(name)
}

async function confirm(page: Page) {
  await button(page, '立即兑换').click()
  await button(page, '确定').click()
}

/**
 * Leaves the mall while goods are being exchanged, and opens it again. The reply to the exchange is held until
 * `service.release`.
 */
async function returnDuringExchange(page: Page, service: Service) {
  await openGoods(page, service)
  await service.setNextReply({ file, action: 'exchange', held: true })
  await confirm(page)
  await expect.poll(() => exchanges(service)).toBe(1)
  await page.goto('/#/pages/creator-center/creator-center')
  await page.getByRole('button', { name: '1280 积分商城' }).click()
}

test('a user adds an address and exchanges points for goods, only once in spite of double taps', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/creator-center/creator-center')
  await service.setNextReply({ file, action: 'goods_list', held: true })
  const everything = page.waitForResponse(/goods_list.*type=&/)
  await page.getByRole('button', { name: '1280 积分商城' }).click()
  await page.getByRole('radio', { name: '实物礼品' }).click()
  await expect(goods(page, '落墨钢笔')).toBeVisible()
  await service.release()
  await everything
  await expect(goods(page, '限定奇遇')).toHaveCount(0)

  await goods(page, '渡口灯笼').click()
  await button(page, '立即兑换').click()
  await expect(page.getByText('请选择收货地址')).toBeVisible()
  await dismiss(page)
  await button(page, '关闭').last().click()

  await page.getByRole('tab', { name: '收货地址' }).click()
  await expect(page.getByText('还没有收货地址')).toBeVisible()
  await button(page, '+ 新增收货地址').click()
  const field = (name: string) => page.getByPlaceholder(name, { exact: true })
  const street = field('详细地址（街道门牌）')
  await street.fill('渡口路18号')
  for (const [name, typed, message] of [
    ['收货人姓名', '  ', '请填写收货人'],
    ['收货人姓名', '沈听澜', '请填写正确的手机号'],
    ['手机号', '1380', '请填写正确的手机号'],
  ]) {
    await field(name).fill(typed)
    await button(page, '保存').click()
    await expect(page.getByText(message)).toBeVisible()
    await dismiss(page)
  }
  await page.mouse.click(195, 30)
  await expect(street).toBeHidden()
  await button(page, '+ 新增收货地址').click()
  await expect(field('收货人姓名')).toHaveValue('沈听澜')
  await expect(street).toHaveValue('渡口路18号')
  await field('手机号').fill('+86 138 0000 0000')
  await button(page, '保存').dblclick()
  await expect(page.getByText('沈听澜 13800000000默认')).toBeVisible()
  expect(await service.requests(file, 'address_save')).toHaveLength(1)

  await page.getByRole('tab', { name: '商品' }).click()
  await goods(page, '渡口灯笼').click()
  await button(page, '立即兑换').dblclick()
  await expect(page.getByText('确认使用 20 积分兑换「渡口灯笼」？')).toBeVisible()
  await button(page, '确定').dblclick()
  await expect(page.getByText('兑换成功')).toBeVisible()
  await dismiss(page)
  await page.getByRole('tab', { name: '我的订单' }).click()
  await expect(page.getByRole('article').first()).toContainText('收货：沈听澜 13800000000 渡口路18号')
  await page.goBack()
  await expect(page.getByRole('button', { name: '1260 积分商城' })).toBeVisible()
  expect(await exchanges(service)).toBe(1)
})

test('a user who edits an address keeps what they have changed in it on another device', async ({
  page,
  service,
}) => {
  await service.set('mallAddresses.1', address)
  await open(page, service)
  await page.getByRole('tab', { name: '收货地址' }).click()
  await expect(page.getByText('渡口路18号')).toBeVisible()
  await service.set('mallAddresses.1.detail', '听雨巷7号')
  await button(page, '编辑').click()
  await page.getByPlaceholder('手机号').fill('13900000000')
  await expect(page.getByPlaceholder('详细地址')).toHaveValue('听雨巷7号')
  await button(page, '保存').click()
  await expect(page.getByText('沈听澜 13900000000')).toBeVisible()
  expect(await service.get('mallAddresses.1')).toMatchObject({ phone: '13900000000', detail: '听雨巷7号' })
})

test('a user who edits an address sees no error if the list of addresses fails to load meanwhile', async ({
  page,
  service,
}) => {
  await service.set('mallAddresses.1', address)
  await open(page, service)
  const lists = () => service.requests(file, 'address_list')
  await page.getByRole('tab', { name: '收货地址' }).click()
  await expect(page.getByText('渡口路18号')).toBeVisible()
  await expect.poll(lists).toHaveLength(2)
  await service.setNextReply({ file, action: 'address_list', status: 500 })
  const failure = page.waitForResponse((reply) => reply.status() === 500)
  await button(page, '编辑').click()
  await failure
  await page.getByPlaceholder('手机号').fill('13900000000')
  await expect(page.getByText('加载失败')).toBeHidden()
  await button(page, '保存').click()
  await expect(page.getByText('沈听澜 13900000000')).toBeVisible()
})

test('an exchange whose reply was lost is found in the orders and not sent again', async ({
  page,
  service,
}) => {
  await openGoods(page, service)
  const exchange = { file, action: 'exchange' }
  for (const reply of [{ drop: true }, { status: 500, body: { code: 500, msg: '库存服务异常' } }]) {
    await service.setNextReply({ ...exchange, ...reply })
    await confirm(page)
    await expect(page.getByText('兑换失败，请稍后重试')).toBeVisible()
    await dismiss(page)
  }
  expect(await exchanges(service)).toBe(2)

  // The user exchanges points for goods. The reply is lost, and the orders cannot be loaded afterwards.
  const orders = { file, action: 'my_orders' }
  const unknown = page.getByText('网络中断，请先查看我的订单，避免重复兑换')
  await service.setNextReply({ ...exchange, ...timeoutAfterSuccess })
  await service.setNextReply({ ...orders, times: 2 })
  await service.setNextReply({ ...orders, drop: true, times: 2 })
  await confirm(page)
  await expect(unknown).toBeVisible()
  await dismiss(page)
  await confirm(page)
  await expect(unknown).toBeVisible()
  await dismiss(page)
  await page.reload()
  await goods(page, '长夜渡明信片').click()
  await confirm(page)
  await expect(page.getByText('上一笔兑换已成功，请在我的订单中查看')).toBeVisible()
  await dismiss(page)
  expect(await exchanges(service)).toBe(3)

  await goods(page, '长夜渡明信片').click()
  await service.setNextReply({ ...exchange, ...timeoutAfterSuccess })
  await confirm(page)
  await expect(page.getByText('兑换成功')).toBeVisible()
  await dismiss(page)
  await expect(page.getByText('1255', { exact: true })).toBeVisible()

  // The app loads the orders before an exchange, so that it can recognize the new order afterwards. Here this fails,
  // and the reply to the exchange is lost. So the app cannot tell whether the exchange was successful.
  await service.setNextReply({ ...orders, drop: true })
  await service.setNextReply({ ...exchange, ...timeoutAfterSuccess })
  await goods(page, '长夜渡明信片').click()
  await confirm(page)
  await expect(unknown).toBeVisible()
})

test('goods are sent to the selected address, even if the first attempt was refused', async ({
  page,
  service,
}) => {
  await service.set('mallAddresses.2', { ...address, id: 2, detail: '听雨巷7号', is_default: '0' })
  await openGoods(page, service)
  await page.getByRole('radio', { name: '听雨巷7号' }).click()
  const again = page.waitForResponse(/goods_detail/)
  await service.setNextReply({
    file,
    action: 'exchange',
    status: 409,
    body: { code: 409, msg: '今日兑换已满' },
  })
  await confirm(page)
  await expect(page.getByText('今日兑换已满')).toBeVisible()
  await again
  await dismiss(page)
  await expect(page.getByRole('radio', { name: '听雨巷7号' })).toBeChecked()
  await confirm(page)
  await expect(page.getByText('兑换成功')).toBeVisible()
  const sent = await service.requests(file, 'exchange')
  expect(sent.map(({ body }) => Number(body.address_id))).toEqual([2, 2])
  await dismiss(page)
  await goods(page, '渡口灯笼').click()
  await expect(page.getByRole('radio', { name: '渡口路18号' })).toBeChecked()
})

test('a user who leaves the mall during an exchange sees its result and cannot start another one', async ({
  page,
  service,
}) => {
  await returnDuringExchange(page, service)
  await goods(page, '渡口灯笼').click()
  await expect(button(page, '兑换中...')).toBeDisabled()
  await page.goBack()
  await expect(sheet(page)).toHaveCount(0)
  await page.goBack()
  await expect(page.getByRole('button', { name: '1280 积分商城' })).toBeVisible()
  await service.release()
  await expect(page.getByText('兑换成功')).toBeVisible()
  await dismiss(page)
  await expect(page.getByRole('button', { name: '1260 积分商城' })).toBeVisible()
  expect(await exchanges(service)).toBe(1)
})

test('an exchange appears among the orders that were opened before, also if the user has left the mall or the reply was lost', async ({
  page,
  service,
}) => {
  await returnDuringExchange(page, service)
  const orders = page.getByRole('tab', { name: '我的订单' })
  await orders.click()
  await expect(page.getByRole('article')).toHaveCount(1)
  await service.release()
  await expect(page.getByText('兑换成功')).toBeVisible()
  await dismiss(page)
  await expect(page.getByRole('article')).toHaveCount(2)
  await expect(page.getByText('1260', { exact: true })).toBeVisible()

  await page.getByRole('tab', { name: '商品' }).click()
  await goods(page, '听雨笔记本').click()
  // The reply to the exchange is lost, and the app cannot look for the order.
  await service.setNextReply({ file, action: 'exchange', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'my_orders' })
  await service.setNextReply({ file, action: 'my_orders', drop: true })
  await confirm(page)
  await expect(page.getByText('网络中断，请先查看我的订单，避免重复兑换')).toBeVisible()
  await dismiss(page)
  await button(page, '关闭').last().click()
  await orders.click()
  await expect(page.getByRole('article').first()).toContainText('听雨笔记本')
})

test('the sheet shows the goods that were tapped last, and updates their stock after a refused exchange', async ({
  page,
  service,
}) => {
  await service.set('mallAddresses.1', address)
  await open(page, service)
  const detail = { file, action: 'goods_detail' }
  for (const [body, message] of [
    [{ code: 404, msg: '商品已下架' }, '商品已下架'],
    ['<html>', '商品详情加载失败'],
  ] as const) {
    await service.setNextReply({ ...detail, body })
    await goods(page, '渡口灯笼').click()
    await expect(page.getByText(message)).toBeVisible()
    await expect(sheet(page)).toHaveCount(0)
    await dismiss(page)
  }
  await service.setNextReply({ ...detail, held: true })
  const slow = page.waitForResponse(/goods_detail/)
  await goods(page, '听雨笔记本').click()
  await expect.poll(() => service.requests(file, 'goods_detail')).toHaveLength(3)
  await goods(page, '渡口灯笼').click()
  await expect(sheet(page)).toContainText('渡口灯笼')
  await service.release()
  await slow
  await expect(sheet(page)).toContainText('渡口灯笼')

  await service.set('mallGoods.1.stock', 0)
  await confirm(page)
  await expect(page.getByText('商品已兑完')).toBeVisible()
  await dismiss(page)
  await expect(sheet(page)).toContainText('已兑完')
  await expect(button(page, '立即兑换')).toBeDisabled()
})

test('an address with missing fields can be edited, and a failed save is reported', async ({
  page,
  service,
}) => {
  await service.set('mallAddresses.1', { ...address, phone: 13800000000, district: null, is_default: '0' })
  await open(page, service)
  await page.getByRole('tab', { name: '收货地址' }).click()
  await button(page, '编辑').click()
  await page.getByRole('checkbox', { name: '设为默认地址' }).check()
  await service.setNextReply({ file, action: 'address_save', drop: true })
  await button(page, '保存').click()
  await expect(page.getByText('保存失败，请稍后重试')).toBeVisible()
  await dismiss(page)
  await button(page, '保存').click()
  await expect(page.getByText('沈听澜 13800000000默认')).toBeVisible()
})

test('goods, orders and addresses that failed to load can be retried, and are not shown as empty', async ({
  page,
  service,
}) => {
  const busy = { code: 500, msg: '服务繁忙' }
  for (const action of ['goods_filters', 'goods_list', 'address_list', 'my_orders'])
    await service.setNextReply({ file, action, body: busy })
  const retry = button(page, '加载失败，点击重试')
  await open(page, service)
  await expect(page.getByText('服务繁忙')).toBeVisible()
  await retry.click()
  await expect(goods(page, '渡口灯笼')).toBeVisible()
  await expect(page.getByRole('radio', { name: '案头' })).toBeVisible()
  await service.setNextReply({ file, action: 'goods_list', drop: true })
  await button(page, '加载更多').click()
  await retry.click()
  await expect(goods(page, '创作者年历')).toBeVisible()
  const pages = (await service.requests(file, 'goods_list')).map(({ url }) => /page=(\d)/.exec(url)![1])
  expect(pages.join('')).toBe('1122')

  await page.getByRole('tab', { name: '我的订单' }).click()
  await retry.click()
  await expect(page.getByRole('article')).toContainText('物流：顺丰速运 SF1440981127')

  // The addresses failed to load, so the app does not know whether there is a default address. To keep an existing
  // one, it does not make the new address the default.
  await service.setNextReply({ file, action: 'address_list', body: busy })
  await page.getByRole('tab', { name: '收货地址' }).click()
  await expect(retry).toBeVisible()
  await button(page, '+ 新增收货地址').click()
  await expect(page.getByRole('checkbox', { name: '设为默认地址' })).not.toBeChecked()
})
