import type { Locator, Page } from '@playwright/test'
import { drag, fingerOn, middleOf } from './drag'
import { button, expect, signIn, test, type Service } from './scene'

const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const cards = (page: Page) => page.locator('[data-page="pages/novels/novels"] li').filter({ visible: true })
const card = (page: Page, name: string) => cards(page).filter({ hasText: name })
/** While a card is dragged, its name is there twice: on the copy under the finger, and on the card in the list. */
const isLifted = (page: Page, name: string, lifted: boolean) =>
  expect(page.getByText(name, { exact: true })).toHaveCount(lifted ? 2 : 1)

/** Returns the middle of an element, as soon as the element has stopped moving. */
async function middleAtRest(element: Locator) {
  await element.hover({ trial: true })
  return middleOf(element)
}

async function openHub(page: Page) {
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: 'OC 创作' }).tap()
}

const scrollDown = async (page: Page) => {
  await page.mouse.move(195, 500)
  await page.mouse.wheel(0, 20_000)
}

/** Returns the ids of the first eight cards, in the order that was last sent to the service. */
async function savedOrder(service: Service) {
  const requests = () => service.requests('creation_center.php', 'save_item_order')
  await expect.poll(requests).not.toHaveLength(0)
  const { item_type, orders } = (await requests()).at(-1)!.body
  expect(item_type).toBe('character')
  expect(orders.map((place: any) => place.sort_order)).toEqual([...Array(20).keys()])
  return orders.map((place: any) => Number(place.item_id)).slice(0, 8)
}

test('a tab that was hidden stays hidden after a reload, and the next tab is selected instead', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openHub(page)
  await expect(page.getByRole('tab')).toHaveText(['角色/OC', '世界', '故事', '历史', '聊过'])
  await button(page, '列表排序').tap()
  await page.getByRole('checkbox', { name: '角色/OC' }).tap()
  await expect(tab(page, '世界')).toHaveAttribute('aria-selected', 'true')

  await page.reload()
  await page.getByRole('button', { name: 'OC 创作' }).tap()
  await expect(page.getByRole('tab')).toHaveText(['世界', '故事', '历史', '聊过'])
  await expect(tab(page, '世界')).toHaveAttribute('aria-selected', 'true')
  await expect(card(page, '潮汐纪')).toBeVisible()
})

test('if the tabs fail to load, the default tabs are shown, but they never replace the ones that the user has arranged', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const own = ['chat', 'world', 'character', 'story', 'history'].map((tab_key, sort_order) => ({
    tab_key,
    sort_order,
    is_visible: tab_key === 'story' ? 0 : 1,
  }))
  await service.set('creationTabs.1', own)
  await service.setNextReply({ file: 'creation_center.php', action: 'get_tabs', status: 500, times: 2 })
  await openHub(page)
  await expect(page.getByRole('tab').first()).toHaveText('角色/OC')
  await button(page, '列表排序').tap()
  await expect(page.getByText('操作失败')).toBeVisible()
  await card(page, '白芷').tap()
  await expect(page).toHaveURL(/character-detail/)
  await page.goBack()
  await expect(page.getByRole('tab')).toHaveText(['聊过', '世界', '角色/OC', '历史'])

  await button(page, '列表排序').tap()
  await page.getByRole('checkbox', { name: '世界' }).tap()
  await page.reload()
  await page.getByRole('button', { name: 'OC 创作' }).tap()
  await expect(page.getByRole('tab')).toHaveText(['聊过', '角色/OC', '历史'])
})

test('the tab settings do not open if the user has gone back while they were loading', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const tabs = { file: 'creation_center.php', action: 'get_tabs' }
  await service.setNextReply({ ...tabs, status: 500 })
  await openHub(page)
  await expect(card(page, '白芷')).toBeVisible()
  await service.setNextReply({ ...tabs, held: true })
  const answered = page.waitForResponse(/get_tabs/)
  await button(page, '列表排序').tap()
  await page.goBack()
  await service.release()
  await answered
  await page.getByRole('button', { name: 'OC 创作' }).tap()
  await expect(card(page, '白芷')).toBeVisible()
  await expect(page.getByRole('dialog', { name: '列表排序' })).toBeHidden()
})

test('a list loads page by page, and a page that failed can be retried', async ({ page, service }) => {
  await signIn(page, service)
  await openHub(page)
  await tab(page, '世界').tap()
  await expect(card(page, '潮汐纪')).toBeVisible()
  await expect(cards(page)).toHaveCount(20)
  await service.setNextReply({ file: 'creation_center.php', action: 'get_creation_worlds', status: 500 })
  await scrollDown(page)
  await page.getByText('加载失败，点击重试').tap()
  await expect(cards(page)).toHaveCount(40)
  await scrollDown(page)
  await expect(cards(page)).toHaveCount(45)
  await expect(page.getByText('没有更多了')).toBeVisible()
  expect(new Set(await cards(page).allTextContents()).size).toBe(45)
})

test('a card can be dragged after a long press, except favourites, and a short swipe scrolls the list', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await signIn(page, service)
  await openHub(page)
  const finger = await fingerOn(page)
  const from = await middleAtRest(card(page, '老船工'))
  const [step, row] = [122, 200]

  await finger.press(from)
  await isLifted(page, '老船工', true)
  await finger.moveTo({ x: from.x + step, y: from.y + row })
  await finger.moveTo({ x: from.x + 2 * step, y: from.y + row })
  await finger.lift()
  await isLifted(page, '老船工', false)
  await expect(card(page, '老船工')).toHaveText((await cards(page).nth(5).textContent())!)
  expect(await savedOrder(service)).toEqual([1, 2, 3, 5, 6, 4, 7, 8])

  // The first tap after a drag opens no card, so a second tap is needed.
  await card(page, '白芷').tap()
  await card(page, '白芷').tap()
  await expect(page).toHaveURL(/character-detail\?id=5$/)
  await page.goBack()

  const favourite = await middleAtRest(card(page, '沈渡'))
  // The clock is stopped during both gestures. Otherwise a slow machine could turn the short swipe into a long press.
  await page.clock.pauseAt(Date.now() + 60_000)
  await finger.press(favourite)
  await page.clock.runFor(600)
  await finger.moveTo({ x: favourite.x + 2 * step, y: favourite.y })
  await finger.lift()
  await drag(page, from, { x: from.x, y: from.y - 300 }, true)
  await page.clock.resume()
  await expect(page.getByText('你当前处于「OC创作」模式')).not.toBeInViewport()
  await expect(cards(page).first()).toHaveText(/沈渡/)
  expect(await service.requests('creation_center.php', 'save_item_order')).toHaveLength(1)
})

test('a card that is dropped outside the screen moves to the nearest place in the list, and an error is shown if the service refuses to save the new order of cards or tabs', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openHub(page)
  const from = await middleAtRest(card(page, '顾临舟'))
  await service.setNextReply({ file: 'creation_center.php', action: 'save_item_order', body: { code: 500 } })
  await page.mouse.move(from.x, from.y)
  await page.mouse.down()
  await isLifted(page, '顾临舟', true)
  await page.mouse.move(-80, from.y, { steps: 3 })
  await page.mouse.up()
  await isLifted(page, '顾临舟', false)
  await expect(page.getByText('操作失败')).toBeVisible()
  expect(await savedOrder(service)).toEqual([3, 1, 2, 4, 5, 6, 7, 8])

  await button(page, '列表排序').tap()
  const handles = page.getByText('☰', { exact: true })
  await service.setNextReply({ file: 'creation_center.php', action: 'save_tabs', body: { code: 500 } })
  await drag(page, await middleAtRest(handles.nth(4)), await middleAtRest(handles.nth(0)), true)
  await expect(page.getByText('操作失败')).toBeVisible()
  await expect(page.getByRole('tab')).toHaveText(['角色/OC', '世界', '故事', '历史', '聊过'])
  await drag(page, await middleAtRest(handles.nth(4)), await middleAtRest(handles.nth(0)), true)
  await expect(page.getByRole('tab').first()).toHaveText('历史')
})

test('after a long press a chat can be pinned or deleted, and a chat that the service refuses to delete stays', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await openHub(page)
  await tab(page, '聊过').tap()
  const finger = await fingerOn(page)
  const choose = async (choice: string) => {
    await finger.press(await middleAtRest(card(page, '白芷')))
    await expect(button(page, choice)).toBeVisible()
    await finger.lift()
    await button(page, choice).tap()
  }

  await service.setNextReply({ file: 'creation_center.php', action: 'delete_chat', body: { code: 403 } })
  await choose('删除聊天')
  await expect(page.getByText('删除失败')).toBeVisible()
  await choose('置顶聊天')
  await expect(cards(page).first()).toHaveText(/白芷/)
  await choose('取消置顶')
  await expect(cards(page).first()).toHaveText(/白芷/)
  await service.setNextReply({ file: 'creation_center.php', action: 'delete_chat', lose: true })
  await choose('删除聊天')
  await expect(card(page, '白芷')).toHaveCount(0)

  await card(page, '苏晴').tap()
  await expect(page).toHaveURL(/chat\?id=2&session_id=2$/)
})

test('when the only chat in the list is deleted, more chats are loaded, and a chat whose character is unknown does not open with the character of an earlier chat', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const list = [{ session_id: 1, character_name: '旧友' }]
  const body = { code: 200, data: { list, has_more: 1 } }
  await service.setNextReply({ file: 'creation_center.php', action: 'get_chats', body })
  await openHub(page)
  await tab(page, '聊过').tap()
  const finger = await fingerOn(page)
  await finger.press(await middleAtRest(card(page, '旧友')))
  await expect(button(page, '删除聊天')).toBeVisible()
  await finger.lift()
  await button(page, '删除聊天').tap()
  await expect(card(page, '苏晴')).toBeVisible()

  await page.evaluate(() => localStorage.setItem('chat_entry_character_id', '5'))
  await service.setNextReply({ file: 'creation_center.php', action: 'get_chats', body })
  await tab(page, '世界').tap()
  await tab(page, '聊过').tap()
  await card(page, '旧友').tap()
  await expect(page).toHaveURL(/chat\?id=&session_id=1$/)
  expect(await page.evaluate(() => localStorage.chat_entry_character_id)).toBeUndefined()
})
