import type { Page } from '@playwright/test'
import { button, expect, errorAfterSuccess, timeoutAfterSuccess, test, type Service } from './scene'
import { openArchive, openConfirmation, openMapStyles } from './world'

const part = (page: Page, name: string) => page.getByRole('textbox', { name })
const file = 'worldview.php'

async function sent(service: Service, action: string) {
  const requests = await service.requests(file, action)
  return requests.map(({ body }) => body)
}

async function writeAgain(page: Page) {
  await button(page, '重新生成 (-2000字)').tap()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
}

async function publish(page: Page) {
  await button(page, '完成世界').tap()
  await expect(page.getByText('确认完成世界创造？完成后将无法再编辑。')).toBeVisible()
  await button(page, '确定').tap()
}

test('a user who has declined the price of a world description by AI can change their mind and have it written', async ({
  page,
  service,
}) => {
  test.slow()
  await openConfirmation(page, service)
  const long = '在很久很久以前有一座叫作听潮洲的小小岛屿啊'
  await service.setNextReply({
    file,
    action: 'generate_world_name',
    body: { code: 200, data: { name: long } },
  })
  await button(page, 'AI起名').tap()
  await expect(page.getByText('AI起名将扣除您20个字，是否确认？')).toBeVisible()
  await button(page, '确定').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText(`AI已为你生成世界名：${long}（扣除20字）`)).toBeVisible()
  await button(page, '生成世界观文案').tap()
  await expect(page.getByText('将消耗 2000 字包生成世界观文案')).toBeVisible()
  await button(page, '确认生成').tap()
  await expect(page.getByText('世界名称不能超过20个字')).toBeVisible()

  await part(page, '给你的世界起个名字').fill('听潮洲')
  await button(page, '生成世界观文案').tap()
  await button(page, '确认生成').tap()
  await expect(page.getByText('本次配置费用 2000 字包')).toBeVisible()
  await button(page, '取消').tap()
  await expect(page.getByText('文案生成出错: 已取消生成')).toBeVisible()
  expect(await sent(service, 'generate_text')).toEqual([])

  await writeAgain(page)
  for (const name of ['世界名称', '世界概览', '规则体系', '地理状态', '时代背景'])
    await expect(part(page, name)).not.toHaveValue('')
  expect(await sent(service, 'generate_text')).toMatchObject([
    { worldview_id: 1001, worldview_name: '听潮洲' },
  ])
})

test('the map and the description of a world are found after a lost reply, without paying again', async ({
  page,
  service,
}) => {
  await openMapStyles(page, service)
  const before = await service.get('users.1.word_count')
  await service.set('imageTaskPolls', 0)
  await button(page, '古风水墨').tap()
  for (const answer of [timeoutAfterSuccess, errorAfterSuccess]) {
    if (answer === errorAfterSuccess) await button(page, '返回修改配置').tap()
    await service.setNextReply({ file: 'image_task.php', action: 'submit', ...answer })
    await button(page, '生成地图').tap()
    await button(page, '确认生成').tap()
    await expect(page.getByText('已生成的世界地图')).toBeVisible()
  }

  await part(page, '给你的世界起个名字').fill('听潮洲')
  await service.setNextReply({ file, action: 'generate_text', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'detail', drop: true })
  await button(page, '生成世界观文案').tap()
  await button(page, '确认生成').tap()
  await page.getByText('本次配置费用 2000 字包').waitFor()
  await button(page, '确认生成').tap()
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await button(page, '我知道了').tap()
  await expect(page.getByText('世界观档案尚未生成')).toBeVisible()
  await button(page, '确认完成').tap()
  await expect(page.getByText('世界观档案还是空的')).toBeVisible()

  await page.reload()
  await expect(part(page, '世界概览')).not.toHaveValue('')
  expect(await service.get('users.1.word_count')).toBe(before - 22_000)
})

test('if AI has written the description of a world but the reply was lost, the description later replaces the text of the user only if they agree', async ({
  page,
  service,
}) => {
  await openConfirmation(page, service)
  const before = await service.get('users.1.word_count')
  await service.setNextReply({ file, action: 'generate_text', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'detail', drop: true })
  await button(page, '生成世界观文案').tap()
  await button(page, '确认生成').tap()
  await page.getByText('本次配置费用 2000 字包').waitFor()
  await button(page, '确认生成').tap()
  await button(page, '我知道了').tap()

  await service.setNextReply({ file, action: 'detail', held: true })
  const late = page.waitForResponse((response) => response.url().includes('action=detail'))
  await page.reload()
  const own = '潮水退去的那一天，灯先灭了。'
  await part(page, '世界概览').fill(own)
  await service.release()
  await late
  await button(page, '重新生成 (-2000字)').tap()
  await expect(page.getByText('上一份文案已经写好，可以直接使用，不再扣费。')).toBeVisible()
  await button(page, '取消').tap()
  await expect(part(page, '世界概览')).toHaveValue(own)

  await button(page, '返回编辑').tap()
  await button(page, '生成世界观文案').tap()
  await button(page, '使用上一份').tap()
  await expect(part(page, '规则体系')).not.toHaveValue('')
  await expect(part(page, '世界概览')).not.toHaveValue(own)
  expect(await service.get('users.1.word_count')).toBe(before - 2000)
})

/**
 * Leaves the wizard while AI is writing the archive (the texts that describe the world), comes back, and taps 继续创造
 * (continue). The archive arrives before this tap if `isLate` is true, otherwise after it.
 */
async function leaveAndReturn(page: Page, service: Service, isLate: boolean) {
  const answered = page.waitForResponse(/generate_text/)
  await button(page, '生成世界观文案').tap()
  await button(page, '确认生成').tap()
  await page.getByText('本次配置费用 2000 字包').waitFor()
  await button(page, '确认生成').tap()
  await expect(page.getByRole('heading', { name: '生成中...' })).toBeVisible()
  await page.goBack()
  await expect(page.getByText('文案仍在生成，稍后再次进入「创造世界」即可查看')).toBeVisible()
  await button(page, '确定').tap()
  await expect(page.getByRole('heading', { name: '创作中心' })).toBeVisible()
  await page.evaluate(() => (location.hash = '#/pages/co-create-worldview/co-create-worldview'))
  await expect(button(page, '继续创造')).toBeVisible()
  if (isLate) await Promise.all([answered, service.release()])
  await button(page, '继续创造').tap()
  if (isLate) return
  await expect(page.getByRole('heading', { name: '生成中...' })).toBeVisible()
  await service.release()
}

for (const [isLate, moment] of [
  [false, 'after the user has left the page and returned'],
  [true, 'while the user is on another page'],
] as const) {
  test(`if AI finishes the description of a world ${moment}, the user gets it without paying again`, async ({
    page,
    service,
  }) => {
    await openConfirmation(page, service)
    await service.setNextReply({ file, action: 'generate_text', held: true })
    await leaveAndReturn(page, service, isLate)
    await expect(part(page, '世界概览')).not.toHaveValue('')
    expect(await sent(service, 'generate_text')).toHaveLength(1)
  })

  test(`if AI fails to write the description of a world ${moment}, the user sees the reason`, async ({
    page,
    service,
  }) => {
    await openConfirmation(page, service)
    const refusal = { code: 500, msg: '写作服务正在维护' }
    await service.setNextReply({ file, action: 'generate_text', held: true, body: refusal })
    await leaveAndReturn(page, service, isLate)
    await expect(page.getByText('写作服务正在维护')).toBeVisible()
  })
}

test('the description of a world is kept after failed generations, a reload and a return to earlier steps', async ({
  page,
  service,
}) => {
  test.slow()
  await openArchive(page, service)
  await part(page, '世界概览').fill('潮水退去的那一天，灯先灭了。')
  await service.setNextReply({
    file,
    action: 'generate_text',
    body: { code: 402, msg: '字数不足，请购买字包' },
  })
  await writeAgain(page)
  await expect(page.getByText('字包余额不足')).toBeVisible()
  await button(page, '去开通').tap()
  await expect(page.getByText('会员专享特权').first()).toBeVisible()

  await page.goto('/co-create/worldview/create')
  await expect(part(page, '世界概览')).toHaveValue('潮水退去的那一天，灯先灭了。')
  await service.setNextReply({ file, action: 'generate_text', drop: true })
  await writeAgain(page)
  await expect(page.getByText('没有收到答复，内容可能仍在生成')).toBeVisible()
  await button(page, '我知道了').tap()

  await button(page, '返回编辑').tap()
  await expect(page.getByText('已生成的世界地图')).toBeVisible()
  await button(page, '生成世界观文案').tap()
  await button(page, '仍要生成').tap()
  await expect(page.getByText('现有的世界观文案会被替换')).toBeVisible()
  await button(page, '取消').tap()
  await service.setNextReply({ file, action: 'content_moderation', held: true })
  await button(page, '继续编辑世界观档案').tap()
  await expect(page.getByText('正在保存您输入的内容')).toBeVisible()
  // The service is checking the texts. A name that is typed now would not be checked, so the field ignores it.
  await part(page, '给你的世界起个名字').pressSequentially('赌坊')
  await service.release()
  await expect(part(page, '世界概览')).toHaveValue('潮水退去的那一天，灯先灭了。')
  await button(page, '确认完成').tap()
  await expect(page.getByLabel('世界名称').getByText('听潮洲', { exact: true })).toBeVisible()
})

test('a user who has deleted the generated description of a world can look at the settings of the world, and then write another one', async ({
  page,
  service,
}) => {
  await openArchive(page, service)
  for (const field of await page.getByRole('textbox').all()) await field.fill('')
  await button(page, '返回编辑').tap()
  await button(page, '继续编辑世界观档案').tap()
  await part(page, '世界概览').fill('潮水退去的那一天，灯先灭了。')
  await button(page, '确认完成').tap()
  await expect(page.getByLabel('世界观档案')).toContainText('潮水退去的那一天，灯先灭了。')
})

test('a world can only be shared after agreeing to the terms, and is created only once if the service reports an error although it has created the world', async ({
  page,
  service,
}) => {
  await openArchive(page, service)
  await part(page, '规则体系').fill('')
  await button(page, '确认完成').tap()
  await page.getByText('🌍 开启共创').tap()
  await publish(page)
  const agree = button(page, '同意并继续')
  await expect(page.getByText('你始终是这个世界的原作者')).toBeVisible()
  await expect(agree).toBeDisabled()
  await expect(page.locator('[onerror]')).toHaveCount(0)

  await service.setNextReply({ file, action: 'finalize_worldview', ...errorAfterSuccess })
  await page.getByText('我已阅读并同意以上协议').tap()
  await agree.tap()
  await expect(page.getByText('世界创造完成！')).toBeVisible()
  await expect(page.getByRole('heading', { name: '创作中心' })).toBeVisible()
  await expect(page.getByRole('tab', { name: '世界' })).toHaveAttribute('aria-selected', 'true')
  await expect(page.getByText('听潮洲', { exact: true })).toBeInViewport()
  const [world, ...more] = await sent(service, 'finalize_worldview')
  expect(world).toMatchObject({ worldview_id: 1001, visibility: 'public', name: '听潮洲' })
  expect(world.description).not.toContain('【规则体系】')
  expect(more).toEqual([])

  await page.goBack()
  await expect(page.getByText('确认你的世界')).toBeHidden()
  await page.goto('/co-create/worldview/create')
  await expect(button(page, '下一步：定义规则')).toBeDisabled()
})

test('the user is told why a world was not published, and can correct it', async ({ page, service }) => {
  await openArchive(page, service)
  await part(page, '世界概览').fill('城里只有一间赌坊。')
  await button(page, '确认完成').tap()
  await publish(page)
  await expect(page.getByText('检测到世界观文案中存在不合规内容')).toContainText('【世界概览】：包含赌博内容')
  expect(await sent(service, 'finalize_worldview')).toEqual([])

  await button(page, '返回编辑').tap()
  await part(page, '世界概览').fill('城里只有一间茶馆。')
  await button(page, '确认完成').tap()
  await service.setNextReply({
    file,
    action: 'finalize_worldview',
    body: { code: 500, msg: '今日创建的世界已达上限' },
  })
  await publish(page)
  await expect(page.getByText('今日创建的世界已达上限')).toBeVisible()
  await service.setNextReply({ file, action: 'finalize_worldview', drop: true })
  await publish(page)
  await expect(page.getByText('未能确认世界是否已创建，请再试一次')).toBeVisible()
  await publish(page)
  await expect(page.getByText('世界创造完成！')).toBeVisible()
  expect(await service.get('worlds.1001')).toMatchObject({ visibility: 'private' })
})
