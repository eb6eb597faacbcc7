import type { Page } from '@playwright/test'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, signIn, test, type Service } from './scene'

const file = 'gugu_play.php'
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
const card = (page: Page) => page.getByRole('button', { name: '快来翻开看看有多墨吧' })

async function openPlays(page: Page) {
  await page.goto('/#/pages/character-detail/character-detail?id=1')
  await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
}
const openPlay = (page: Page, name: string) => page.locator('.play').filter({ hasText: name }).tap()

async function fillForm(page: Page) {
  await button(page, '开始奇遇').tap()
  await page.getByRole('radio', { name: '细雨' }).tap()
  await page.getByRole('textbox', { name: '随身带着的东西' }).fill('一把旧伞')
}
const balance = (service: Service) => service.get('users.1.word_count')

test('a user starts an adventure, reads its story and publishes it as a moment', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 1)
  await signIn(page, service)
  await openPlays(page)
  await openPlay(page, '雨夜访客')
  await button(page, '开始奇遇').tap()
  await button(page, '确认配置').tap()
  await expect(page.getByText('请填写「那天的天气」')).toBeVisible()
  await page.getByRole('radio', { name: '细雨' }).tap()
  await page.getByRole('textbox', { name: '随身带着的东西' }).fill('血祭的刀')
  await button(page, '确认配置').tap()
  await expect(page.getByText('「血祭」不适合出现在奇遇里')).toBeVisible()
  await button(page, '知道了').tap()
  await page.getByRole('textbox', { name: '随身带着的东西' }).fill('一把旧伞')
  await button(page, '确认配置').tap()
  await expect(dialog(page, '确认生成')).toContainText('生成【雨夜访客】将消耗 10000 字包')
  await service.setNextReply({ file, action: 'task_status', held: true })
  await button(page, '确认生成').dblclick()
  await expect(page.getByText('沈渡正在咕咕奇遇中')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('生成中，请稍候…')).toBeVisible()
  await service.release()

  await card(page).tap()
  await expect(page.getByText('沈渡在门外放了一把旧伞')).toBeVisible()
  await button(page, '暂时不发').dblclick()
  await page.goBack()
  await card(page).tap()
  await button(page, '同意发布').tap()
  await expect(page.getByText('已发布到动态说说')).toBeVisible()
  await expect(page.getByText('✨ 稀有事件 ✨')).toBeHidden()
  expect(await service.requests(file, 'submit_image')).toHaveLength(1)
  await page.goBack()
  await expect(card(page)).toBeVisible()
  await button(page, '关闭').tap()
  await expect(page.locator('.ring-of-points')).toContainText('+5 今日')
  await page.getByRole('tab', { name: '动态说说' }).tap()
  await expect(page.getByRole('article').first()).toContainText('一把旧伞')
})

for (const [loss, answer] of [
  ['connection', { lose: true }],
  ['gateway', timeoutAfterSuccess],
] as const)
  test(`an adventure whose reply was lost by the ${loss} is charged only once, even if the app restarts`, async ({
    page,
    service,
  }) => {
    await service.set('imageTaskPolls', 0)
    await signIn(page, service)
    const before = await balance(service)
    await openPlays(page)
    await openPlay(page, '雨夜访客')
    await button(page, '展开全部（25）').dblclick()
    const portraits = page.getByRole('dialog').getByRole('listitem')
    await expect(portraits.first().getByRole('button')).toHaveAttribute('aria-pressed', 'true')
    await portraits.nth(9).tap()
    await fillForm(page)
    await button(page, '确认配置').tap()
    await service.setNextReply({ file, action: 'submit_image', ...answer })
    await button(page, '确认生成').tap()
    await expect(page.getByText('奇遇走丢了')).toBeVisible()

    await page.reload()
    await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
    await openPlay(page, '雨夜访客')
    await button(page, '开始奇遇').tap()
    await button(page, '确认配置').tap()
    await button(page, '确认生成').tap()
    await card(page).tap()
    expect(await balance(service)).toBe(before - 10_000)
    await button(page, '再生成一张').tap()
    await expect(page.getByText('生成记录（1）')).toBeVisible()
    const chosen = portraits.nth(10).getByRole('button')
    await expect(chosen).toHaveAttribute('aria-pressed', 'true')
    await expect(chosen).toBeInViewport()

    // The result of the first request has arrived by now. So the same choice is sent as a new request, and charged
    // again.
    await button(page, '开始奇遇').tap()
    await button(page, '确认配置').tap()
    await button(page, '确认生成').tap()
    await expect(card(page)).toBeVisible()
    expect(await balance(service)).toBe(before - 20_000)
  })

test('an adventure that asks the user for no details is charged only once if its reply is lost and the app restarts', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 0)
  await signIn(page, service)
  const before = await balance(service)
  await openPlays(page)
  const send = async () => {
    await openPlay(page, '无人的戏台')
    await button(page, '开始奇遇').tap()
    await button(page, '确认生成').tap()
  }
  await service.setNextReply({ file, action: 'submit_image', ...errorAfterSuccess })
  await send()
  await expect(page.getByText('奇遇走丢了')).toBeVisible()

  await page.reload()
  await page.getByRole('tab', { name: '咕咕奇遇' }).tap()
  await send()
  await expect(card(page)).toBeVisible()
  expect(await balance(service)).toBe(before - 12_000)
})

test('a user without enough credits for an adventure is taken to the VIP page, and later finds the form as it was', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('users.1.word_count', 9000)
  await openPlays(page)
  await openPlay(page, '雨夜访客')
  await fillForm(page)
  await button(page, '确认配置').tap()
  await button(page, '确认生成').tap()
  await dialog(page, '字包余额不足').getByRole('button', { name: '去开通' }).tap()
  await expect(page).toHaveURL(/vip\/vip/)

  await openPlays(page)
  await openPlay(page, '雨夜访客')
  await button(page, '开始奇遇').tap()
  await expect(page.getByRole('textbox', { name: '随身带着的东西' })).toHaveValue('一把旧伞')
  await expect(page.getByRole('radio', { name: '细雨' })).toBeChecked()
})

test('a user who has read an earlier result of an adventure can start the adventure again, and a user who chats with its character returns to the result with Back', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openPlays(page)
  await openPlay(page, '借来的伞')
  await page.getByRole('button', { name: '借来的伞·2' }).tap()
  await card(page).tap()
  await expect(dialog(page, '借来的伞·2')).toBeVisible()
  await button(page, '返回').last().tap()
  await button(page, '开始奇遇').tap()
  await expect(dialog(page, '确认生成')).toContainText('生成【借来的伞】将消耗 10000 字包')
  await button(page, '取消').last().tap()

  await page.getByRole('button', { name: '借来的伞·3' }).tap()
  await card(page).tap()
  await page.getByRole('button', { name: '和TA聊聊' }).tap()
  await expect(page).toHaveURL(/chat\?id=1&source=adventure&source_id=131$/)
  await page.goBack()
  await expect(page.getByText('谁也没有说破')).toBeVisible()
})

test('late replies to a closed adventure do not change the one that was opened next', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 0)
  await signIn(page, service)
  await openPlays(page)
  await openPlay(page, '雨夜访客')
  await fillForm(page)
  await service.setNextReply({ file, action: 'moderate_params', held: true })
  const left = page.waitForResponse(/moderate_params/)
  await button(page, '确认配置').tap()
  await button(page, '返回').last().tap()
  await service.release()
  await left
  await button(page, '开始奇遇').tap()
  await expect(dialog(page, '确认生成')).toBeHidden()

  await service.setNextReply({ file, action: 'moderate_params', held: true })
  const checked = page.waitForResponse(/moderate_params/)
  await button(page, '确认配置').tap()
  await button(page, '关闭').tap()
  await openPlay(page, '无人的戏台')
  await service.release()
  await checked
  await expect(dialog(page, '确认生成')).toBeHidden()

  await button(page, '开始奇遇').tap()
  await service.setNextReply({ file, action: 'submit_image', held: true })
  const submitted = page.waitForResponse(/submit_image/)
  await button(page, '确认生成').tap()
  await dialog(page, '确认生成').getByRole('button', { name: '关闭' }).tap()
  await openPlay(page, '借来的伞')
  await service.release()
  await submitted
  await expect(button(page, '开始奇遇')).toBeEnabled()
  expect(await service.requests(file, 'task_status')).toHaveLength(0)
  await button(page, '关闭').tap()
  await openPlay(page, '无人的戏台')
  await expect(page.getByText('生成记录（4）')).toBeVisible()
})
