import type { Page } from '@playwright/test'
import {
  button,
  expireLogin,
  expect,
  numeric,
  timeoutAfterSuccess,
  signIn,
  tap,
  test,
  type Service,
} from './scene'

const file = 'chapter.php'
const title = (page: Page) => page.getByPlaceholder('输入章节标题（最多20字）')
const outline = (page: Page) => page.getByRole('textbox', { name: '章节大纲' })

async function openWizard(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await tap(page, '新建章节')
  await expect(page.getByText('第一步：选择线索')).toBeVisible()
}

const buttonsToOutline = ['下一步：配置角色', '下一步：配置伏笔', '下一步', '下一步：生成章节大纲']
async function goToOutline(page: Page) {
  await page.getByRole('checkbox', { name: '主线剧情' }).tap()
  await tap(page, ...buttonsToOutline)
}

test('a new chapter can be planned with other plot lines if the novel has no main plot line', async ({
  page,
  service,
}) => {
  await service.set('plotLines.1', undefined)
  await openWizard(page, service)
  await expect(page.getByRole('checkbox', { name: '无主线' })).toBeDisabled()
  await expect(page.getByText('可先选择或新增支线、感情线、势力线')).toBeVisible()
  await expect(page.getByText('建议选择')).toBeHidden()
  await expect(button(page, 'AI智能推荐线路')).toBeEnabled()

  // Without any plot lines the AI has nothing to recommend.
  await service.set('plotLines', {})
  await page.reload()
  await tap(page, '新建章节')
  await expect(button(page, 'AI智能推荐线路')).toBeDisabled()
})

test('plot lines can be added, searched, recommended by AI and deleted', async ({ page, service }) => {
  await openWizard(page, service)
  await tap(page, '下一步：配置角色')
  await expect(page.getByText('请至少选择一条线索')).toBeVisible()
  await tap(page, '确定')

  await page.getByRole('checkbox', { name: '主线剧情' }).tap()
  await page.getByRole('button', { name: '支线 2 条' }).tap()
  await tap(page, '+ 新增支线')
  await page.getByPlaceholder('请输入线路名称').fill('北岸的钟')
  // The service creates the plot line, but its reply is lost.
  await service.setNextReply({ file: 'plot_lines.php', action: 'create_plot_line', lose: true })
  await tap(page, '确定')
  await expect(page.getByText('创建成功')).toBeVisible()
  expect(await service.requests('plot_lines.php', 'create_plot_line')).toHaveLength(1)
  await expect(page.getByText('已选择：北岸的钟')).toBeVisible()
  await page.getByPlaceholder('按名称、描述或所属类别找线索').fill('支线 北岸')
  await expect(page.getByRole('search').getByText('已选')).toBeVisible()

  const recommend = async (line: object) => {
    const body = { code: 200, data: { recommendations: [{ recommended_line: line, reason: '该收了' }] } }
    await service.setNextReply({ file: 'plot_lines.php', action: 'recommend_timeline', body })
    await tap(page, 'AI智能推荐线路', '确定消耗 500 字')
    const option = page.getByRole('radio')
    await expect(option).toBeVisible()
    await page.goBack()
    await expect(option).toBeHidden()
    // The recommendation is already paid for, so it opens again without a question about the price.
    await tap(page, 'AI智能推荐线路')
    await option.tap()
    await tap(page, '确认选择')
  }
  await recommend({ id: 99, type: '感情线', name: '没有的线' })
  await expect(page.getByText('未找到推荐线路(ID:99,类型:感情线)，请手动选择')).toBeVisible()
  await tap(page, '确定')
  await expect(page.getByText('已选择：北岸的钟')).toBeVisible()
  await recommend({ id: '4', type: '感情线', name: '半枚玉佩' })
  await expect(page.getByText('✅ 已为您选择「半枚玉佩」线路')).toBeVisible()
  await tap(page, '确定')
  await expect(page.getByText('已选择：半枚玉佩')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: '主线剧情' })).toBeChecked()

  // A deleted plot line is no longer chosen for the chapter.
  const line = page.getByRole('checkbox', { name: '半枚玉佩' })
  await expect(line).toBeChecked()
  for (const reply of [{ code: 400, msg: '线路正在使用' }, undefined]) {
    if (reply) await service.setNextReply({ file: 'plot_lines.php', action: 'delete_plot_line', body: reply })
    await line.locator('..').getByRole('button', { name: '删除' }).tap()
    await tap(page, '确定删除')
    await expect(page.getByText(reply?.msg ?? '删除成功')).toBeVisible()
    await expect(line).toHaveCount(reply ? 1 : 0)
  }
  await page.getByRole('checkbox', { name: '主线剧情' }).tap()
  await tap(page, '下一步：配置角色')
  await expect(page.getByText('请至少选择一条线索')).toBeVisible()
})

test('plot lines that AI has recommended for a new chapter are still there after a restart or after an empty chapter was created, and are not paid for again', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  await service.setNextReply({ file: 'plot_lines.php', action: 'recommend_timeline', held: true })
  await tap(page, 'AI智能推荐线路', '确定消耗 500 字')
  // The sheet cannot be closed while AI is working.
  const sheet = page.getByRole('dialog', { name: 'AI智能推荐线路' })
  const waiting = sheet.getByText('AI正在分析推荐...')
  await expect(waiting).toBeVisible()
  await expect(button(sheet, '关闭')).toHaveCount(0)
  const overlay = page.locator('.van-overlay').last()
  await overlay.tap({ position: { x: 200, y: 20 } })
  await expect(page.getByText('AI推荐中，请勿关闭页面')).toBeVisible()
  await page.keyboard.press('Escape')
  await page.goBack()
  await expect(waiting).toBeVisible()
  await service.release()
  const options = page.getByRole('radio')
  await expect(options.first()).toBeVisible()
  await tap(page, '关闭', 'AI智能推荐线路')
  await expect(options.first()).toBeVisible()
  await page.goBack()
  await tap(page, '关闭', '继续创作')
  await page.reload()
  await tap(page, '新建章节', 'AI智能推荐线路')
  await expect(options.first()).toBeVisible()

  // The user writes the next chapter without AI, and then wants to read the recommendations again.
  await tap(page, '关闭', '我已有思路，直接进入码字', '确定')
  await expect(page).toHaveURL(/chapter-read/)
  await page.goBack()
  await tap(page, '新建章节', 'AI智能推荐线路')
  await expect(options.first()).toBeVisible()
  expect(await service.requests('plot_lines.php', 'recommend_timeline')).toHaveLength(1)
})

test('if AI could not recommend plot lines because the phone was offline, the user can retry at once, but if the reply was lost, a retry needs a confirmation', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  const notice = page.getByRole('dialog', { name: '提示' })
  const recommend = () => tap(page, 'AI智能推荐线路', '确定消耗 500 字')
  for (const { refusal, title, way } of [
    { refusal: { code: 403 }, title: '权限不足', way: '去开通' },
    { refusal: { code: 400, msg: '剩余字数太少' }, title: '字数不足', way: '去购买' },
  ]) {
    await service.setNextReply({ file: 'plot_lines.php', action: 'recommend_timeline', body: refusal })
    await recommend()
    await expect(page.getByRole('dialog', { name: title }).getByRole('button', { name: way })).toBeVisible()
    await tap(page, '取消')
  }

  await page.context().setOffline(true)
  await recommend()
  await expect(notice).toContainText('您的网络遇到问题')
  await tap(page, '确定')
  await page.context().setOffline(false)

  await service.setNextReply({ file: 'plot_lines.php', action: 'recommend_timeline', ...timeoutAfterSuccess })
  await recommend()
  await expect(notice).toContainText('没有收到答复，内容可能仍在生成')
  await tap(page, '我知道了', 'AI智能推荐线路', '再等等')
  await expect(page.getByRole('dialog')).toHaveCount(1)
  expect(await service.requests('plot_lines.php', 'recommend_timeline')).toHaveLength(3)
})

test('the outline of a new chapter stays if the user declines the price of another one, goes back or visits the shop', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  await page.getByRole('button', { name: '支线 2 条' }).tap()
  await goToOutline(page)
  await tap(page, '返回', '返回', '返回', '返回')
  await expect(button(page, '+ 新增支线')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: '主线剧情' })).toBeChecked()
  await tap(page, ...buttonsToOutline)
  await page.getByPlaceholder('2500').fill('1500')
  await page.getByPlaceholder('2500').blur()
  await expect(page.getByPlaceholder('2500')).toHaveValue('2000')
  await service.setNextReply({
    file,
    action: 'generate_chapter_stream',
    body: [{ content: '第12章 风起云涌\n沈渡推门。' }, { done: true }],
  })
  await tap(page, '生成章节大纲', '确定', '确认生成')
  await expect(title(page)).toHaveValue('风起云涌')

  // The user deletes both texts to write their own.
  await title(page).fill('')
  await outline(page).fill('')
  await page.reload()
  await tap(page, '新建章节')
  await outline(page).fill('沈渡没有推门。')
  await title(page).fill('风起云涌')
  await tap(page, '重新生成')
  await expect(page.getByText('新的标题和大纲会替换现有内容')).toBeVisible()
  await tap(page, '确定', '取消')
  await expect(page.getByText('已取消生成')).toBeVisible()
  await tap(page, '确定', '返回修改', '取消')
  await expect(title(page)).toHaveValue('风起云涌')
  await page.goBack()
  await expect(page.getByText('创建新章节')).toBeHidden()
  await tap(page, '新建章节')
  await expect(outline(page)).toHaveValue('沈渡没有推门。')

  await service.setNextReply({
    file,
    action: 'generate_chapter_stream',
    body: { code: 402, msg: '余额不足' },
  })
  await tap(page, '重新生成', '确定', '确认生成', '去开通')
  await expect.poll(() => page.evaluate(() => location.hash)).toContain('pages/vip/vip')
  await page.reload()
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await tap(page, '新建章节')
  await expect(title(page)).toHaveValue('风起云涌')

  await tap(page, '下一步')
  await service.setNextReply({ file, action: 'create', held: true })
  await button(page, '确认并创建').dblclick()
  await service.release()
  await expect(page.getByText('章节创建成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '第25章 风起云涌' })).toBeVisible()
  const [created, ...others] = await service.requests(file, 'create')
  expect(others).toEqual([])
  expect(created!.body).toMatchObject({
    max_words: 2000,
    timeline_ids: [numeric(1)],
    characters: { selected: ['1', '3'], allowAdd: 1 },
  })
  await tap(page, '返回')
  await expect(page.getByText('第25章 风起云涌')).toBeVisible()
})

test('if the reply to a new chapter was lost, a retry after a restart finds the chapter and creates no second one', async ({
  page,
  service,
}) => {
  // The novel has no characters. A chapter can be created without any.
  await service.setNextReply({ file: 'novel.php', action: 'get_characters', body: { code: 200 }, times: 9 })
  await openWizard(page, service)
  await goToOutline(page)
  await tap(page, '生成章节大纲', '确定', '确认生成', '下一步')
  await service.setNextReply({ file, action: 'create', ...timeoutAfterSuccess })
  await service.setNextReply({ file, action: 'list', status: 502 })
  await tap(page, '确认并创建')
  await expect(page.getByRole('dialog', { name: '创建章节失败' })).toBeVisible()

  await page.reload()
  await tap(page, '新建章节', '确认并创建')
  await expect(page.getByText('章节创建成功')).toBeVisible()
  expect(await service.requests(file, 'create')).toHaveLength(1)
})

test('if the login expires while a chapter is created, the login page opens without another error dialog', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  await expireLogin(page, service)
  await tap(page, '我已有思路，直接进入码字', '确定')
  await expect(page).toHaveURL(/login/)
  await expect(page.getByRole('dialog', { name: '创建章节失败' })).toBeHidden()
})

test('users who close the wizard before the new chapter is created stay on the page of the novel and find the chapter in its list', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  await service.setNextReply({ file, action: 'create', held: true })
  await tap(page, '我已有思路，直接进入码字', '确定')
  await expect(page.getByText('正在创建章节...')).toBeVisible()
  await page.goBack()
  await service.release()
  await expect(page.getByText('创建成功')).toBeVisible()
  await expect(page.getByText('第25章 未命名章节')).toBeVisible()
  await expect(page).toHaveURL(/novel-detail/)
})

test('if the reply to a new chapter was lost, the chapter opens and is not created twice', async ({
  page,
  service,
}) => {
  await openWizard(page, service)
  await service.setNextReply({ file, action: 'create', lose: true })
  await tap(page, '我已有思路，直接进入码字', '确定')
  await expect(page.getByText('暂无章节内容')).toBeVisible()
  expect(await service.requests(file, 'create')).toHaveLength(1)

  await tap(page, '我要自己码字')
  await page.keyboard.insertText('灯灭了。')
  await tap(page, '保存', '确定', '确定')
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('textbox', { name: '章节正文' })).toHaveValue('灯灭了。')
})
