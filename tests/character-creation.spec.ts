import type { Page } from '@playwright/test'
import { answerDialog } from './creation'
import {
  button,
  expect,
  errorAfterSuccess,
  numeric,
  timeoutAfterSuccess,
  signIn,
  test as base,
  type Service,
} from './scene'

const file = 'character_creator.php'
const address = '/#/pages/co-create-character/co-create-character'

const test = base.extend({
  page: async ({ page, service }, use) => {
    await signIn(page, service)
    await use(page)
  },
})

const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const traits = {
  性别: '女',
  '职业/身份': '医者·药师',
  家庭出身: '普通',
  财富等级: '拮据',
  处世态度: '中立务实',
  社交倾向: '谨慎交友',
  智力风格: '直觉感性',
  核心驱动力: '守护',
  '信仰/价值观': '自然崇拜',
  童年经历: '颠沛流离',
  情感状态: '单身自由',
}
const texts = {
  姓名: '苏听雨',
  性格: '话少，心细。',
  心理状态: '总在等一封信。',
  人物身份小传: '在渡口行医，不收过河人的诊金。',
}

async function chooseTraits(page: Page) {
  await page.goto(address)
  for (const [name, choice] of Object.entries(traits))
    await group(page, name).getByRole('button', { name: choice }).tap()
  await button(page, '下一步').tap()
  await expect(field(page, '姓名')).toBeVisible()
}

async function goToEditor(page: Page) {
  await chooseTraits(page)
  for (const [name, text] of Object.entries(texts)) await field(page, name).fill(text)
  await button(page, '下一步').tap()
  await expect(page.getByRole('tab', { name: '服装妆造' })).toBeVisible()
}

async function wear(page: Page, ...slots: string[]) {
  await page.getByRole('tab', { name: '服装妆造' }).tap()
  for (const slot of slots) {
    await page.getByRole('button', { name: slot }).first().tap()
    await page.getByRole('dialog', { name: /^选择/ }).getByRole('button', { name: /免费/ }).first().tap()
    const params = page.getByRole('dialog', { name: /^调整/ })
    await params.getByRole('button', { name: '完成' }).tap()
    await expect(params).toBeHidden()
  }
}

const lostText =
  '没有收到答复，内容可能仍在生成，费用也可能已经扣除。请先在“我的钱包”里核对明细，再决定是否重试。'
const retryQuestion = '再次生成会另外扣费'

const cost = (page: Page) => page.getByRole('dialog', { name: '本次生成费用确认' })
async function generatePortrait(page: Page) {
  await button(page, '生成立绘').tap()
  await cost(page).getByRole('button', { name: '确认生成' }).tap()
}
const expectPreview = (page: Page, title = '角色立绘预览') =>
  expect(page.getByRole('heading', { name: title })).toBeVisible()

const sent = async (service: Service, action: string) =>
  (await service.requests(file, action)).map(({ body }) => body)

test('the user or AI describes a new character, and texts with forbidden content are not saved', async ({
  page,
  service,
}) => {
  await page.goto(address)
  await field(page, '年龄').fill('15')
  await field(page, '年龄').blur()
  await expect(page.getByText('年龄不能低于18岁，已自动调整为18岁')).toBeVisible()
  await answerDialog(page, '提示', '我知道了')
  await expect(button(page, '下一步')).toBeDisabled()

  await chooseTraits(page)
  await field(page, '姓名').fill(texts.姓名)
  await field(page, '性格').fill(texts.性格)
  await button(page, 'AI生成小传 -50 字包').tap()
  await answerDialog(page, '请先填写或生成角色心理状态', '我知道了')

  await field(page, '心理状态').fill(texts.心理状态)
  const ask = async () => {
    await button(page, 'AI生成小传 -50 字包').tap()
    await answerDialog(page, '确认使用AI生成？', '确认生成')
  }
  await ask()
  await answerDialog(page, '本次配置费用 50 字包', '取消')
  await expect(page.getByText('生成失败，请重试')).toBeVisible()
  await expect(field(page, '人物身份小传')).toHaveValue('')

  await service.setNextReply({ file, action: 'ai_generate_profile', held: true })
  await ask()
  await answerDialog(page, '本次配置费用 50 字包', '确认生成')
  await expect(field(page, '人物身份小传')).toBeDisabled()
  await expect(button(page, '下一步')).toBeDisabled()
  await service.release()
  await expect(page.getByText('（本内容由AI生成）')).toBeVisible()
  await expect(field(page, '人物身份小传')).not.toHaveValue('')

  await service.setNextReply({ file, action: 'ai_generate_profile', ...timeoutAfterSuccess })
  await button(page, 'AI生成小传 -50 字包').tap()
  await answerDialog(page, '已填写的内容会被替换。', '确认生成')
  await answerDialog(page, '本次配置费用 50 字包', '确认生成')
  await answerDialog(page, lostText, '我知道了')
  await button(page, 'AI生成小传 -50 字包').tap()
  await answerDialog(page, retryQuestion, '再等等')
  await expect(page.getByRole('dialog')).toBeHidden()

  await field(page, '性格').fill('开过赌坊')
  await button(page, '下一步').tap()
  await expect(page.getByText('【角色性格】：包含赌博内容')).toBeVisible()
  await field(page, '性格').fill(texts.性格)
  await service.setNextReply({ file: 'worldview.php', action: 'content_moderation', ...timeoutAfterSuccess })
  await button(page, '下一步').tap()
  await expect(page.getByText('内容审核请求失败，请检查网络后重试')).toBeVisible()
  expect(await sent(service, 'save_base_setting')).toEqual([])
  await service.setNextReply({ file: 'worldview.php', action: 'content_moderation', held: true })
  await button(page, '下一步').tap()
  await expect(page.getByText('正在保存角色资料…')).toBeVisible()
  // Text that is typed while the check is running would not be checked, so the fields have to ignore it.
  await field(page, '性格').pressSequentially('赌坊')
  await service.release()
  await expect(page.getByRole('tab', { name: '骨骼姿态' })).toBeVisible()
  expect(JSON.stringify(await sent(service, 'save_base_setting'))).not.toContain('赌坊')
})

/** Opens the profile with the button `opener`, changes the username there, and goes back. */
async function changeUsername(page: Page, opener: string, name: string) {
  await button(page, opener).tap()
  await page.getByRole('button', { name: /^用户名/ }).tap()
  await page.getByRole('dialog', { name: '修改用户名' }).getByRole('textbox').fill(name)
  await button(page, '确定').tap()
  await expect(page.getByText('用户名修改成功')).toBeVisible()
  await page.goBack()
}

test('a user who has to replace the default username before creating a character or a world can continue afterwards', async ({
  page,
  service,
}) => {
  const rename = (name: string) => changeUsername(page, '立即修改用户名', name)
  const forgetName = async () => {
    await service.set('users.1.username', '用户_13800000000')
    await page.goto('/')
    await page.evaluate(() =>
      localStorage.setItem('user', JSON.stringify({ id: 1, username: '用户_13800000000' })),
    )
    await page.goto('about:blank')
  }

  await forgetName()
  await page.goto(address)
  for (const [name, choice] of Object.entries(traits))
    await group(page, name).getByRole('button', { name: choice }).tap()
  await button(page, '下一步').tap()
  await rename('听灯人')
  await button(page, '下一步').tap()
  await expect(field(page, '姓名')).toBeVisible()

  await forgetName()
  await page.goto('/#/pages/co-create-worldview/co-create-worldview')
  await rename('守灯人')
  await expect(group(page, '文明阶段')).toBeVisible()
})

test('a user who leaves the question about the default username to buy credits can read a world, and is not asked again after changing the name', async ({
  page,
  service,
}) => {
  await service.set('users.1.username', '用户_13800000000')
  await service.set('users.1.word_count', 0)
  const create = async (kind: string) => {
    await button(page, '创作中心').tap()
    await page.getByRole('button', { name: 'OC 创作' }).tap()
    await button(page, '新建').tap()
    await page.getByRole('radio', { name: kind }).tap()
    await button(page, '开始创建').tap()
  }
  await page.goto('/#/pages/profile/profile')
  await expect(page.getByText('用户_13800000000')).toBeVisible()
  await create('创作世界')
  await answerDialog(page, '字包可能不足', '去开通')
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await expect(button(page, '添加故事').first()).toBeVisible()
  await expect(page.getByText('需要先修改用户名')).toBeHidden()
  await page.goBack()
  await button(page, /我的$/).tap()
  await changeUsername(page, '修改资料', '听灯人')
  await create('创作角色/OC')
  await expect(group(page, '性别')).toBeVisible()
  await expect(page.getByText('需要先修改用户名')).toBeHidden()
})

test('a portrait is generated while the user is away, and is shown when they return', async ({
  page,
  service,
}) => {
  await page.goto('/#/pages/novels/novels')
  await goToEditor(page)
  await expect(page.getByText('中选择：套装（或上衣和下装）、立绘背景')).toBeVisible()
  await wear(page, '上衣')
  await expect(button(page, '生成立绘')).toBeDisabled()
  await wear(page, '下装', '立绘背景')
  await button(page, '生成立绘').tap()
  await expect(cost(page).getByText('首次免费优惠')).toBeVisible()

  await service.set('imageTaskPolls', 1000)
  await service.setNextReply({ file, action: 'generate_portrait', held: true })
  await cost(page).getByRole('button', { name: '确认生成' }).dblclick()
  await expect(page.getByText('正在生成立绘...')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).tap()
  await answerDialog(page, '立绘仍在生成', '确定')
  await expect(page.getByText('正在生成立绘...')).toBeHidden()
  await service.release()

  await page.goto(address)
  await expect(page.getByText('正在生成...')).toBeVisible()
  // The phone may close the app while it is in the background.
  await page.reload()
  await expect(page.getByText('正在生成...')).toBeVisible()
  await service.set('imageTasks.1.polls', 0)
  await expectPreview(page)
  expect(await sent(service, 'generate_portrait')).toMatchObject([
    { character_id: numeric(1001), name: texts.姓名, gender: 'female', wealth: 'poor', async: true },
  ])
})

test('a user makes several portraits of a character and publishes it for co-creation', async ({
  page,
  service,
}) => {
  // Slow, because the editor draws the figure anew for each of three portraits.
  test.slow()
  await service.set('imageTaskPolls', 0)
  await goToEditor(page)
  await button(page, '颈部').tap()
  const slider = page.getByRole('slider', { name: '倾斜' })
  await slider.fill('12')
  await wear(page, '套装', '立绘背景')
  await generatePortrait(page)
  await expectPreview(page)

  await button(page, '重新编辑').tap()
  await service.set('imageTaskFailure', '画师不在')
  await button(page, '生成立绘').tap()
  await answerDialog(page, '新立绘会替换已生成的立绘。', '确认生成')
  await expect(page.getByText('生成失败：画师不在')).toBeVisible()
  await answerDialog(page, '提示', '我知道了')
  await button(page, '颈部').tap()
  await expect(slider).toHaveValue('12')
  await slider.fill('3')
  await button(page, '使用已生成的立绘').tap()

  await service.setNextReply({ file, action: 'confirm_character', body: { code: 400, msg: '立绘正在归档' } })
  await button(page, '确认角色').tap()
  await answerDialog(page, '立绘正在归档', '我知道了')
  await expectPreview(page)
  await button(page, '确认角色').tap()
  await button(page, '上一步').tap()
  await button(page, '确认角色').tap()
  await expect(page.getByText('角色创建完成！')).toBeVisible()
  await button(page, '返回').tap()
  await answerDialog(page, '返回后将不会保留角色和已生成的立绘', '取消')
  const [, confirmed, ...others] = await sent(service, 'confirm_character')
  expect(others).toEqual([])

  // The user has confirmed a portrait, and then requests another one, which fails. The service may have dropped the
  // confirmed portrait because of this request, so the app confirms it again.
  await button(page, '上一步').tap()
  await button(page, '重新编辑').tap()
  await generatePortrait(page)
  await answerDialog(page, '生成失败：画师不在', '我知道了')
  await button(page, '使用已生成的立绘').tap()
  await button(page, '确认角色').tap()
  await expect(page.getByText('角色创建完成！')).toBeVisible()
  expect(await sent(service, 'confirm_character')).toHaveLength(3)
  expect(confirmed).toMatchObject({ source: 'edit', set_as_display: true })
  expect(confirmed.bones.find(({ id }: { id: string }) => id === 'neck')).toMatchObject({ angle: 12 })

  await page.getByRole('radio', { name: '共创发布 🌐' }).tap()
  await service.setNextReply({ file, action: 'publish_character', ...timeoutAfterSuccess })
  await button(page, '确认发布').tap()
  await answerDialog(page, '注意：共创发布后将无法改为私密发布。', '确定')
  await page.getByRole('checkbox').check()
  await button(page, '同意并继续').tap()
  await answerDialog(page, '发布成功！', '我知道了')
  await expect(page.getByRole('heading', { name: '创作中心' })).toBeVisible()
  await expect(page.getByRole('tab', { name: '角色/OC' })).toHaveAttribute('aria-selected', 'true')
  expect(await service.get('ocCharacters.1001')).toMatchObject({
    name: texts.姓名,
    publish_type: 'co_create',
  })

  await page.goto(address)
  await expect(group(page, '性别').getByRole('button', { name: '女' })).toHaveAttribute(
    'aria-pressed',
    'false',
  )
})

test('a new character is published privately, not for everyone, if the user declines to replace the default username', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 0)
  await goToEditor(page)
  await wear(page, '套装', '立绘背景')
  await generatePortrait(page)
  await expectPreview(page)
  await button(page, '重新编辑').tap()
  await button(page, '上一步').tap()
  await field(page, '性格').fill('话多，胆小。')
  await button(page, '上一步').tap()
  await group(page, '财富等级').getByRole('button', { name: '富裕' }).tap()
  await button(page, '下一步').tap()
  await button(page, '下一步').tap()
  await button(page, '使用已生成的立绘').tap()
  await button(page, '确认角色').tap()

  await page.getByRole('radio', { name: '共创发布 🌐' }).tap()
  await page.evaluate(() => localStorage.setItem('user', '{"id":1,"username":"用户_13800000000"}'))
  await button(page, '确认发布').tap()
  await answerDialog(page, '您当前仍在使用系统默认用户名', '取消')
  await answerDialog(page, '请确认是否发布？', '确定')
  await answerDialog(page, '发布成功！', '我知道了')
  expect(await sent(service, 'confirm_character')).toMatchObject([
    { personality: '话多，胆小。', wealth: 'wealthy' },
  ])
  expect(await service.get('ocCharacters.1001.publish_type')).toBe('private')
})

test('a user whose portrait could not be generated is told why, and can try again', async ({
  page,
  service,
}) => {
  await goToEditor(page)
  await wear(page, '套装', '立绘背景')
  await service.setNextReply({ file, action: 'preview_cost', body: '<html>维护中</html>' })
  await button(page, '生成立绘').tap()
  await expect(page.getByText('生成失败，请重试')).toBeVisible()
  await expect(cost(page)).toBeHidden()
  const answers: [object, string][] = [
    [{ body: { code: 500 } }, '生成失败，请重试（错误码 500）'],
    [{ status: 402, body: { code: 402, msg: '字数不足，请购买字包' } }, '字包余额不足'],
    [{ status: 400, body: { code: 400, msg: '形象描述不合规' } }, '形象描述不合规'],
    [{ body: { code: 200, data: { status: 'SUCCEEDED' } } }, '生成失败，请重试'],
    [{ body: { code: 200, data: { task_id: 99 } } }, '生成任务不存在或已过期，请重新生成'],
    [errorAfterSuccess, '服务器繁忙'],
  ]
  for (const [reply, text] of answers) {
    await service.setNextReply({ file, action: 'generate_portrait', ...reply })
    await generatePortrait(page)
    await expect(page.getByRole('dialog').getByText(text, { exact: true })).toBeVisible()
    await page.goBack()
  }
  await service.setNextReply({ file, action: 'generate_portrait', ...timeoutAfterSuccess })
  await button(page, '生成立绘').tap()
  await answerDialog(page, retryQuestion, '仍要生成')
  await cost(page).getByRole('button', { name: '确认生成' }).tap()
  await expect(page.getByText(lostText)).toBeVisible()
  await page.goBack()
  for (const label of ['上一步', '上一步', '下一步', '下一步', '生成立绘']) await button(page, label).tap()
  await answerDialog(page, retryQuestion, '再等等')
  await expect(cost(page)).toBeHidden()
  expect(await sent(service, 'generate_portrait')).toHaveLength(answers.length + 1)
})

test('a portrait without stored clothes and pose opens in the editor with the default ones, but a server error offers a retry', async ({
  page,
  service,
}) => {
  const look = { file, action: 'get_portrait_editor_data' }
  await service.setNextReply({ ...look, status: 500, body: { code: 500, msg: '系统繁忙' } })
  await page.goto(`${address}?edit=1&character_id=1&mode=edit_portrait&portrait_id=1000`)
  await service.setNextReply({ ...look, status: 404, body: { code: 404, msg: '没有保存过形象' } })
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await button(page, '加载失败，点击重试').tap()
  await expect(page.getByRole('tab', { name: '服装妆造' })).toBeVisible()
})

test('a new portrait of an existing character can be saved to the album without replacing the displayed one', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 0)
  await page.goto('/#/pages/character-detail/character-detail?id=2')
  await button(page, '相册').tap()
  await service.setNextReply({ file, action: 'get_character_detail', drop: true })
  await button(page, '新增立绘').tap()
  await button(page, '加载失败，点击重试').tap()
  await expect(page.getByRole('heading', { name: '新增立绘' })).toBeVisible()
  await wear(page, '套装', '立绘背景')
  await generatePortrait(page)
  await expectPreview(page, '新立绘预览')
  await page.getByRole('checkbox', { name: '同时设为展示立绘' }).uncheck()
  await service.setNextReply({ file, action: 'confirm_character', ...timeoutAfterSuccess })
  await button(page, '保存到相册').tap()
  await expect(page).toHaveURL(/character-detail.*id=2/)
  // The album is still open on the page to which the user returns, and contains the new portrait.
  const album = page.getByRole('dialog', { name: '苏晴' })
  await expect(album.locator(`.fan img[src*="${encodeURIComponent('苏晴1.svg')}"]`)).toBeVisible()
  const own = { character_id: 2, name: '苏晴', gender: 'female', era: 'ancient', race_code: 'elf' }
  expect(await sent(service, 'generate_portrait')).toMatchObject([own])
  expect(await sent(service, 'confirm_character')).toMatchObject([
    { ...own, source: 'album_add', set_as_display: false },
  ])
})

test('a user who leaves while a portrait is being saved and comes back is taken to the character once it is saved', async ({
  page,
  service,
}) => {
  await service.set('imageTaskPolls', 0)
  await page.goto('/#/pages/character-detail/character-detail?id=2')
  await button(page, '相册').tap()
  await button(page, '新增立绘').tap()
  await wear(page, '套装', '立绘背景')
  await generatePortrait(page)
  await expectPreview(page, '新立绘预览')
  await service.setNextReply({ file, action: 'confirm_character', held: true })
  await button(page, '保存到相册').tap()
  await page.goBack()
  await answerDialog(page, '正在提交，返回后仍会继续', '确定')
  await button(page, '新增立绘').tap()
  await expectPreview(page, '新立绘预览')
  await page.goBack()
  await service.release()
  await expect(page).toHaveURL(/character-detail.*id=2/)
  // The question whether to leave the wizard is still open. The answer must not close the character's page.
  await answerDialog(page, '正在提交，返回后仍会继续', '确定')
  await expect(button(page, '新增立绘')).toBeVisible()
})
