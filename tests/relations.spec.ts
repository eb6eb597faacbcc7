import type { Page } from '@playwright/test'
import { drag } from './drag'
import { openRelations, heroPositions } from './graph'
import { button, expect, numeric, signIn, test } from './scene'
import { setAppVisible } from './show-app'

async function fillInRelation(page: Page, name: string, relationship: string) {
  await button(page, '+ 添加关系').tap()
  await page.getByText('请选择角色').tap()
  await page.getByRole('radio', { name }).tap()
  await page.getByPlaceholder('如：父子、恋人、师徒').fill(relationship)
}

async function addRelation(page: Page, name: string, relationship: string) {
  await fillInRelation(page, name, relationship)
  await button(page, '添加关系').tap()
}

test('changed relations between the characters of a short story are saved together, and stay in the editor if the service refuses them', async ({
  page,
  service,
}) => {
  test.slow()
  const name = '<img src=x onerror=alert(1)>'
  await service.set('characters.8.name', name)
  const relation = { novel_id: 3, relationship: '师徒', description: '', directional: 1 }
  await service.set('relations', {
    1: { ...relation, id: 1, from: '8', to: '9' },
    2: { ...relation, id: 2, from: 8, to: 404, relationship: '走失', directional: '0' },
  })
  await signIn(page, service)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await button(page, '查看信息').tap()
  await page.getByRole('tab', { name: '角色', exact: true }).tap()
  await page.getByRole('tab', { name: '关系网' }).tap()

  await openRelations(page, `${name}的关系`)
  const editor = page.getByRole('dialog', { name: '编辑关系' })
  const rows = editor.getByRole('article')
  await expect(rows).toHaveCount(2)
  await expect(rows.first()).toContainText(`${name} → 船长: 师徒`)
  await addRelation(page, '第八位乘客', '旧识')
  await expect(page.getByText('关系添加成功')).toBeVisible()
  await button(page, '取消').tap()
  await expect(editor).toBeHidden()

  const [place] = await heroPositions(page)
  await page.mouse.move(place!.x - 1, place!.y + 8)
  await page.mouse.move(place!.x, place!.y + 8)
  const told = page.locator('.vis-tooltip')
  await expect(told).toContainText(name)
  const { y, height } = (await told.boundingBox())!
  expect(Math.abs(y + height - place!.y)).toBeLessThan(40)

  await openRelations(page, `${name}的关系`)
  await expect(rows).toHaveCount(3)
  await addRelation(page, '船长', '父女')
  await expect(page.getByText('该关系已存在')).toBeVisible()
  await rows.nth(1).getByRole('button', { name: '删除' }).dblclick()
  await expect(page.getByText('关系已删除')).toBeVisible()
  await rows.first().getByPlaceholder('关系描述').fill('她的第一个绳结是他教的。')
  expect(await service.requests('character.php', 'save_relationships')).toHaveLength(0)

  const refusal = { code: 500, msg: '关系描述未通过审核' }
  await service.setNextReply({ file: 'character.php', action: 'save_relationships', body: refusal })
  await button(page, '保存所有修改').tap()
  await expect(page.getByText(refusal.msg)).toBeVisible()
  await expect(rows.first().getByPlaceholder('关系描述')).toHaveValue('她的第一个绳结是他教的。')
  await button(page, '保存所有修改').tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(editor).toBeHidden()
  const sent = (await service.requests('character.php', 'save_relationships')).at(-1)!.body
  const kept = { type: 'other', description: '' }
  expect(sent).toEqual({
    novel_id: '3',
    clear_all: true,
    relationships: [
      {
        ...kept,
        from_id: '8',
        to_id: '9',
        relation: '师徒',
        description: '她的第一个绳结是他教的。',
        directional: true,
      },
      { ...kept, from_id: numeric(8), to_id: numeric(10), relation: '旧识', directional: false },
    ],
  })
})

test('an unfinished relation is kept for its character until it is added or discarded', async ({
  page,
  service,
}) => {
  await service.set('characters.9.type', 'protagonist')
  await service.set('characters.10.name', '')
  await signIn(page, service)
  const open = async (name: string) => {
    await page.goto('/#/pages/short-story/short-story?id=3')
    await button(page, '查看信息').tap()
    await page.getByRole('tab', { name: '角色', exact: true }).tap()
    await page.getByRole('tab', { name: '关系网' }).tap()
    await openRelations(page, `${name}的关系`)
  }
  const description = page.getByPlaceholder('描述这段关系的具体情况')
  await open('阿满')
  await button(page, '+ 添加关系').tap()
  await page.getByText('请选择角色').tap()
  await page.getByRole('radio', { name: '未命名' }).tap()
  await page.getByPlaceholder('如：父子、恋人、师徒').fill('师徒')
  await description.fill('他教她打第一个绳结，却从不说从哪里学来。')
  await page.goBack()
  await openRelations(page, '船长的关系')
  await expect(description).toBeHidden()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '编辑关系' })).toBeHidden()

  // The character that was chosen for the unfinished relation is deleted, so the relation can no longer be added.
  await service.set('characters.10', undefined)
  await page.reload()
  await open('阿满')
  await expect(description).toHaveValue('他教她打第一个绳结，却从不说从哪里学来。')
  await button(page, '添加关系').tap()
  await expect(page.getByText('请填写完整的角色和关系信息')).toBeVisible()
  await button(page, '关闭').last().tap()
  await openRelations(page, '阿满的关系')
  await expect(description).toHaveValue('他教她打第一个绳结，却从不说从哪里学来。')
  await button(page, '取消').tap()
  await openRelations(page, '阿满的关系')
  await expect(description).toBeHidden()

  // The second tap of a double tap on 取消 must not open the character below the button.
  const cancel = (await button(page, '取消').boundingBox())!
  const place = { x: cancel.x + cancel.width / 2, y: cancel.y + 10 }
  await button(page, '取消').tap()
  const [hero] = await heroPositions(page)
  await drag(page, { x: hero!.x, y: hero!.y + 8 }, place)
  await openRelations(page, '阿满的关系')
  await page.touchscreen.tap(place.x, place.y)
  await page.waitForFunction(({ x, y }) => document.elementFromPoint(x, y)?.matches('canvas'), place)
  await page.touchscreen.tap(place.x, place.y)
  await expect(page.getByRole('dialog', { name: '编辑关系' })).toBeHidden()
})

test('after the user has added a relation, its whole name is visible in the graph', async ({
  page,
  service,
}) => {
  // The test finds main characters by their colour. These two have no relation yet, so they are close together.
  await service.set('characters.2.type', 'supporting')
  await service.set('characters.5.type', 'protagonist')
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=characters')
  await page.getByRole('tab', { name: '关系网' }).tap()
  const distance = async () => {
    const [one, ...others] = await heroPositions(page)
    return Math.max(...others.map(({ x, y }) => Math.hypot(x - one!.x, y - one!.y)))
  }
  const distanceBefore = await distance()
  await openRelations(page, '白芷的关系')
  await fillInRelation(page, '沈渡', '救命恩人')
  await button(page, '保存所有修改').tap()
  await button(page, '确定').tap()
  await expect.poll(distance).toBeGreaterThan(distanceBefore + 40)
})

test('the creator of a world can edit the relations of its characters, and readers can view them', async ({
  page,
  service,
}) => {
  test.slow()
  for (const id of [1, 2, 3]) await service.set(`ocCharacters.${id}.portrait_thumb_url`, '')
  for (const id of [1, 2, 3]) await service.set(`ocCharacters.${id}.portrait_url`, '')
  const resident = { worldview_id: 1, role_title: '' }
  await service.set(
    'residents',
    Object.fromEntries([1, 2, 3].map((id) => [id, { ...resident, id, character_id: id }])),
  )
  const relation = { worldview_id: 1, story_id: 0, from: '1', description: '', directional: false }
  await service.set('worldRelations', {
    1: { ...relation, id: 1, to: '3', relationship: '旧友' },
    2: { ...relation, id: 2, to: 404, relationship: '走失' },
  })
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '查看全部角色关系网').tap()
  const screen = page.getByRole('dialog', { name: '角色关系网' })
  await expect(async () =>
    expect(await screen.boundingBox()).toMatchObject({ y: 0, ...page.viewportSize() }),
  ).toPass()

  const editor = page.getByRole('dialog', { name: '编辑关系' })
  await openRelations(page, '共 2 条关系')
  await expect(editor.getByRole('article').first()).toContainText('沈渡 —旧友— 顾临舟')
  // A new relation is saved, too, if the user has filled it in without tapping 添加关系.
  await fillInRelation(page, '苏晴', '朋友')
  await service.setNextReply({ file: 'worldview.php', action: 'save_world_relationships', drop: true })
  await button(page, '保存所有修改').tap()
  await expect(page.getByText('保存失败，请稍后重试')).toBeVisible()
  await button(page, '保存所有修改').tap()
  await expect(page.getByText('已保存')).toBeVisible()
  await expect(editor.getByText('共 3 条关系')).toBeVisible()
  await button(page, '关闭').last().tap()

  await openRelations(page, '共 1 条关系')
  await addRelation(page, '沈渡', '朋友')
  await expect(editor.getByRole('article')).toHaveCount(2)
  await button(page, '保存所有修改').tap()
  await expect(editor.getByRole('article')).toHaveCount(1)
  expect(Object.values(await service.get('worldRelations'))).toMatchObject([
    { from: 1, to: 3, relationship: '旧友' },
    { from: 1, to: 404, relationship: '走失' },
    { from: 1, to: 2, relationship: '朋友' },
  ])

  await service.set('worlds.1.user_id', 2)
  await page.reload()
  // Swiping over the small graph scrolls the page.
  const picture = page.locator('canvas')
  await page.getByText('角色关系网', { exact: true }).scrollIntoViewIfNeeded()
  await picture.scrollIntoViewIfNeeded()
  const { y } = (await picture.boundingBox())!
  await drag(page, { x: 200, y: 600 }, { x: 200, y: 800 }, true)
  await expect(async () => expect((await picture.boundingBox())!.y).toBeGreaterThan(y + 50)).toPass()

  await button(page, '查看全部角色关系网').tap()
  await openRelations(page, '共 1 条关系', '角色关系')
  const reader = page.getByRole('dialog', { name: '角色关系', exact: true })
  await expect(reader.getByRole('article')).toContainText('沈渡 —朋友— 苏晴')
  await expect(reader.getByRole('textbox')).toHaveCount(0)
  await expect(reader.getByRole('checkbox')).toBeDisabled()
  await expect(reader.getByRole('button')).toHaveCount(1)
})

const relation = { description: '', directional: 1 }
for (const [owner, address, tabs, note, table, fields] of [
  [
    'short story',
    'short-story/short-story?id=3',
    ['查看信息', '角色', '关系网'],
    '的关系',
    'relations',
    { ...relation, novel_id: 3, from: 8, to: 9 },
  ],
  [
    'world',
    'world-detail/world-detail?id=1',
    ['查看全部角色关系网'],
    '共 1 条关系',
    'worldRelations',
    { ...relation, worldview_id: 1, story_id: 0, from: 1, to: 2 },
  ],
] as const)
  test(`saving the relations of a ${owner} keeps one that was added on another device while the app was in the background`, async ({
    page,
    service,
  }) => {
    for (const field of ['portrait_thumb_url', 'portrait_url'])
      await service.set(`ocCharacters.1.${field}`, '')
    await service.set(table, { 1: { ...fields, id: 1, relationship: '师徒' } })
    await signIn(page, service)
    await page.goto(`/#/pages/${address}`)
    for (const name of tabs)
      await button(page, name)
        .or(page.getByRole('tab', { name, exact: true }))
        .tap()
    await openRelations(page, note)
    await setAppVisible(page, false)
    await service.set(`${table}.2`, { ...fields, id: 2, relationship: '旧识' })
    await setAppVisible(page, true)
    const rows = page.getByRole('dialog', { name: '编辑关系' }).getByRole('article')
    await expect(rows).toHaveCount(2)
    await rows.first().getByPlaceholder('关系描述').fill('她的第一个绳结是他教的。')
    await button(page, '保存所有修改').tap()
    await expect(page.getByText(/^(保存成功|已保存)$/)).toBeVisible()
    expect(Object.values(await service.get(table))).toMatchObject([
      { relationship: '师徒', description: '她的第一个绳结是他教的。' },
      { relationship: '旧识' },
    ])
  })

test('text that is typed into a relation stays there, even if a relation from another device appears above it', async ({
  page,
  service,
}) => {
  await service.set('relations', {
    1: { ...relation, id: 1, novel_id: 3, from: 8, to: 9, relationship: '师徒' },
  })
  await signIn(page, service)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await button(page, '查看信息').tap()
  for (const name of ['角色', '关系网']) await page.getByRole('tab', { name, exact: true }).tap()
  await openRelations(page, '的关系')
  await addRelation(page, '第八位乘客', '旧识')
  const descriptions = page.getByRole('dialog', { name: '编辑关系' }).getByPlaceholder('关系描述')
  await descriptions.last().fill('儿时')
  await setAppVisible(page, false)
  await service.set('relations.2', { ...relation, id: 2, novel_id: 3, from: 9, to: 8, relationship: '父女' })
  await setAppVisible(page, true)
  await expect(descriptions).toHaveCount(3)
  await page.keyboard.type('玩伴')
  await expect(descriptions.last()).toHaveValue('儿时玩伴')
})

test('a swipe cannot push the graph of a novel out of its box', async ({ page, service }) => {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1&tab=characters')
  await page.getByRole('tab', { name: '关系网' }).tap()
  await heroPositions(page)
  await drag(page, { x: 360, y: 410 }, { x: 30, y: 830 }, true)
  await heroPositions(page)
})

test('the graph of a world is still drawn after the user has looked at the graph of one of its stories', async ({
  page,
  service,
}) => {
  const graph = page.locator('.graph').locator('visible=true')
  const expectDrawn = async () => {
    await graph.scrollIntoViewIfNeeded()
    const isDrawn = (canvas: HTMLCanvasElement) =>
      canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean)
    await expect.poll(() => graph.locator('canvas').evaluate(isDrawn)).toBe(true)
  }
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await expectDrawn()
  await page.getByRole('button', { name: '龙灯夜' }).tap()
  await page.getByRole('tab', { name: '关系网' }).tap()
  await expectDrawn()
  await page.goBack()
  await expect(page.getByText('世界介绍')).toBeVisible()
  await expectDrawn()
})
