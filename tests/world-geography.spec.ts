import type { Locator, Page } from '@playwright/test'
import { drag } from './drag'
import { button, expect, test } from './scene'
import { addContinent, openGeography } from './world'

const canvas = (page: Page) => page.getByRole('list', { name: '世界画布' })
const continents = (page: Page) => canvas(page).getByRole('listitem')
const nameField = (page: Page) => page.getByRole('textbox', { name: /(大陆|区域)名称/ })

async function confirm(page: Page) {
  await button(page, '确定').tap()
  await expect(nameField(page)).toBeHidden()
}

/** Returns the distance of a continent from the left and top edge, in percent of the canvas. */
async function positionOf(page: Page, continent: Locator) {
  const whole = (await canvas(page).boundingBox())!
  const { x, y } = (await continent.boundingBox())!
  return [((x - whole.x) / whole.width) * 100, ((y - whole.y) / whole.height) * 100].map(Math.round)
}

test('continents are arranged automatically, and none can be dragged onto another', async ({
  page,
  service,
}) => {
  await openGeography(page, service)
  for (const template of ['广袤大陆', '双子大陆', '东西大陆']) {
    await addContinent(page, template)
    await confirm(page)
  }
  const [first, second, third] = await continents(page).all()
  expect(await positionOf(page, first!)).toEqual([7, 9])
  expect(await positionOf(page, second!)).toEqual([56, 9])
  expect(await positionOf(page, third!)).toEqual([7, 58])

  await first!.scrollIntoViewIfNeeded()
  const { x, y } = (await first!.boundingBox())!
  const finger = { x: x + 20, y: y + 40 }
  await drag(page, finger, { x: finger.x + 20, y: finger.y }, true)
  const [left] = await positionOf(page, first!)
  expect(left).toBeGreaterThan(9)
  await drag(page, { x: finger.x + 20, y: finger.y }, { x: finger.x + 300, y: finger.y }, true)
  expect(await positionOf(page, first!)).toEqual([left, 9])
  await expect(page.getByText('设计你的世界')).toBeVisible()
})

test('a river named by the user is saved with its continent, and the user is warned of a name that was not saved', async ({
  page,
  service,
}) => {
  await openGeography(page, service)
  await addContinent(page, '南北大陆')
  await confirm(page)
  await continents(page).tap()
  // The strait consists of two rows of eight cells. The outer ring of sea has 32 cells.
  await expect(page.getByTitle('中央海峡')).toHaveCount(16)
  await expect(page.getByTitle('外海')).toHaveCount(32)

  await button(page, '河流').tap()
  await button(page, '空地').first().tap()
  await nameField(page).fill('白水渡')
  await confirm(page)
  await button(page, '空地').first().tap()
  await nameField(page).fill('雾中渡')
  await page.goBack()
  await expect(nameField(page)).toBeHidden()

  await service.setNextReply({
    file: 'worldview.php',
    action: 'save_continent_grid',
    body: { code: 500, msg: '请稍后再试' },
  })
  await button(page, '保存并返回').tap()
  await expect(page.getByText('保存网格失败：请稍后再试')).toBeVisible()
  await button(page, '保存并返回').tap()
  await expect(page.getByText('设计你的世界')).toBeVisible()

  const saves = (await service.requests('worldview.php')).map(
    ({ url }) => /create_draft|save_\w+/.exec(url)?.[0],
  )
  expect(saves.filter(Boolean)).toEqual([
    'create_draft',
    'save_world_layout',
    'save_continent_grid',
    'save_continent_grid',
  ])
  await continents(page).tap()
  await expect(button(page, '河流 白水渡')).toBeVisible()
  await button(page, '河流 点击命名').tap()
  await expect(nameField(page)).toHaveValue('雾中渡')

  // The first Back closes the dialog, the second one leaves the continent, not the wizard.
  await page.goBack()
  await expect(nameField(page)).toBeHidden()
  await page.goBack()
  await expect(page.getByText('确定返回世界层吗')).toBeVisible()
  await button(page, '取消').tap()
  await button(page, '返回世界').tap()
  await button(page, '确定').tap()
  await button(page, '下一步：地图风格').tap()
  await expect(page.getByText('「雾中渡」里填写的内容还没有保存')).toBeVisible()
  await button(page, '返回保存').tap()
  await expect(continents(page)).toBeVisible()
})

test('typed and generated texts of a continent are kept after a tap outside the dialog and after a reload', async ({
  page,
  service,
}) => {
  await openGeography(page, service)
  await addContinent(page, '群岛')
  await page.getByRole('textbox', { name: '大陆介绍' }).fill('岛与岛之间只有雾')
  await button(page, 'AI介绍').tap()
  await expect(page.getByText('已填写的介绍会被替换')).toBeVisible()
  await button(page, '取消').tap()
  await expect(page.getByText('已填写的介绍会被替换')).toBeHidden()

  const name = '云梦沧溟赤霄长庚归墟白水'
  await service.setNextReply({
    file: 'worldview.php',
    action: 'generate_continent_name',
    body: { code: 200, data: { name } },
  })
  await button(page, 'AI命名').tap()
  await page
    .getByRole('dialog')
    .filter({ hasText: '扣除您10个字' })
    .getByRole('button', { name: '确定' })
    .tap()
  await button(page, '确认生成').tap()
  await expect(nameField(page)).toHaveValue(name)
  await button(page, '确定').tap()
  await expect(page.getByText('大陆名称不能超过10字')).toBeVisible()

  await page.touchscreen.tap(200, 30)
  await expect(nameField(page)).toBeHidden()
  await continents(page).tap()
  await page.getByText('在大陆内部放置地理元素和建筑').waitFor()
  await page.reload()
  await button(page, '群岛').tap()
  await expect(nameField(page)).toHaveValue(name)
  await nameField(page).fill('云梦')
  await confirm(page)
  await expect(button(page, '云梦')).toBeVisible()
})

test('a user who goes back from the geography to the rules of a world can change them in the same draft, and deselected rules are deleted', async ({
  page,
  service,
}) => {
  await openGeography(page, service)
  await addContinent(page, '半岛')
  await confirm(page)
  await button(page, '上一步').tap()
  await page.getByRole('button', { name: '灵气修炼' }).tap()
  await button(page, '保存配置').tap()
  await button(page, '修真九境').tap()
  await button(page, '保存配置').tap()
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()
  const goToStyle = async () => {
    await button(page, '下一步：规划地理').tap()
    await button(page, '下一步：地图风格').tap()
    await expect(page.getByText('选择一张符合世界气质的视觉风格')).toBeVisible()
  }
  await goToStyle()
  const [draft] = Object.values<any>(await service.get('worldDrafts'))
  expect(draft).toMatchObject({ rules: [{ custom_name: '灵气修炼' }], level_system: null })

  await button(page, '上一步').tap()
  await expect(page.getByText('设计你的世界')).toBeVisible()
  await button(page, '上一步').tap()
  await page.getByRole('button', { name: '无特殊力量' }).tap()
  await goToStyle()
  expect(Object.values(await service.get('worldDrafts'))).toEqual([{ ...draft, rules: [] }])
})
