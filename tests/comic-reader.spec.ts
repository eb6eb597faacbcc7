import type { Page } from '@playwright/test'
import { logIn } from './log-in'
import { expect, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const file = 'comic.php'
const address = '/#/pages/comic-reader/comic-reader?chapter_id=3'
const unlocking = (page: Page) => page.getByRole('button', { name: '立即解锁' })
const pictures = (page: Page) => page.locator('main img')
const payments = async (service: Service) => (await service.requests(file, 'unlock_chapter')).length

async function openWall(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto(address)
  await expect(page.getByText('解锁消耗 1000 字包')).toBeVisible()
}

test('a locked chapter opens for a user who has bought enough credits, and a double tap is charged once', async ({
  page,
  service,
}) => {
  await service.set('users.1.word_count', 999)
  await openWall(page, service)
  await unlocking(page).tap()
  await expect(page.getByText('字包余额不足，请先充值')).toBeVisible()
  await page.getByRole('button', { name: '字包不足？去充值' }).tap()
  await expect(page.getByRole('tab', { name: '增购字包' })).toBeVisible()
  await page.goto(address)

  await service.set('users.1.word_count', 5000)
  await unlocking(page).dblclick()
  await expect(page.getByRole('heading', { name: '旧信新封' })).toBeVisible()
  expect(await service.get('users.1.word_count')).toBe(4000)
  expect(await payments(service)).toBe(2)

  for (let panel = 0; panel < 20; panel++) {
    await expect(pictures(page).nth(panel)).toHaveJSProperty('naturalWidth', 768)
    await pictures(page).nth(panel).scrollIntoViewIfNeeded()
  }
  await page.getByText('— 本章完 —').scrollIntoViewIfNeeded()
  await expect(pictures(page)).toHaveCount(20)
})

test('if the reply to a payment is lost, the next tap checks for the payment before sending another one', async ({
  page,
  service,
}) => {
  await openWall(page, service)
  await service.setNextReply({ file, action: 'unlock_chapter', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'get_chapter_access', drop: true, times: 2 })
  for (let tap = 0; tap < 2; tap++) {
    await unlocking(page).tap()
    await expect(page.getByText('暂时无法确认结果')).toBeVisible()
    await page.getByRole('button', { name: '知道了' }).tap()
  }
  await unlocking(page).tap()
  await expect(pictures(page).first()).toBeVisible()
  expect(await payments(service)).toBe(1)
})

test('a guest who taps 立即解锁 logs in first, and does not pay again for an unlocked chapter', async ({
  page,
  service,
}) => {
  await service.set('unlockedComics.1:3', true)
  await page.goto(address)
  await unlocking(page).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await logIn(page)
  await expect(page.getByRole('heading', { name: '旧信新封' })).toBeVisible()
  await expect(pictures(page).first()).toBeVisible()
  expect(await payments(service)).toBe(0)
})

const refused = { code: 402, msg: '本章需要解锁', data: { need_unlock: 1, price: '88' } }
const missing = { comic: { title: '断页' }, panels: [{ image_url: '/gone.png' }, { image_url: '' }, null] }
for (const [name, reply, shown] of [
  ['the price of a locked chapter', { body: refused }, '解锁消耗 88 字包'],
  ['a locked chapter without its price', { status: 402, body: { msg: '请先解锁' } }, '解锁消耗 1000 字包'],
  ['a refusal', { body: { code: 500, msg: '漫画正在维护' } }, '漫画正在维护'],
  ['an error page', { status: 502, body: '<html>Bad Gateway</html>' }, '漫画加载失败'],
  [
    'a list of pictures, but says that there is no comic',
    { body: { ...missing, has_comic: false } },
    '该章节暂无漫画',
  ],
  ['pictures that do not exist', { body: missing }, '— 本章完 —'],
] as const)
  test(`the comic reader shows “${shown}” if the service sends ${name}`, async ({ page, service }) => {
    await service.setNextReply({ file, action: 'get_chapter_access', drop: true })
    await service.setNextReply({ file, action: 'get_chapter_comic', ...reply })
    await page.goto(address)
    await expect(page.getByText(shown)).toBeVisible()
  })

test('a comic that failed to load can be retried', async ({ page, service }) => {
  await service.setNextReply({ file, action: 'get_chapter_comic', drop: true })
  await page.goto('/comic-reader/9')
  await page.getByText('点击重试').tap()
  await expect(page.getByText('该章节暂无漫画')).toBeVisible()
})

test('a picture that failed to load can be retried', async ({ page, service }) => {
  await service.set('unlockedComics.1:3', true)
  await signIn(page, service)
  await page.route('**/uploads/**', (route) => route.abort(), { times: 1 })
  await page.goto(address)
  await page.getByText('加载失败，点击重试').tap()
  await expect(pictures(page).first()).toHaveJSProperty('naturalWidth', 768)
  await expect(page.getByText('加载失败，点击重试')).toBeHidden()
})

test('pictures that failed to load in a tunnel appear as soon as the phone is online again', async ({
  page,
  context,
  service,
}) => {
  await service.set('unlockedComics.1:3', true)
  await signIn(page, service)
  await page.goto(address)
  await expect(pictures(page).first()).toHaveJSProperty('naturalWidth', 768)
  await context.setOffline(true)
  await page.getByText('— 本章完 —').scrollIntoViewIfNeeded()
  const failure = page.getByText('加载失败，点击重试')
  await expect(failure.last()).toBeVisible()
  await context.setOffline(false)
  await expect(failure).toHaveCount(0)
  await expect(pictures(page).last()).toHaveJSProperty('naturalWidth', 768)
})
