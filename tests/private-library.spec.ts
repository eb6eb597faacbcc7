import type { Page } from '@playwright/test'
import { button, expect, numeric, signIn, test } from './scene'

const open = (page: Page, tab = '') => page.goto(`/#/pages/private-library/private-library?tab=${tab}`)

test('joined public libraries are listed above the user’s own entries, and can be left', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('publicLibraries.2.description', '雨'.repeat(101))
  await service.set('joinedLibraries.1', [2, 1, 2])
  await open(page, 'styles')
  await expect(page.getByRole('tab', { name: '写作风格' })).toHaveAttribute('aria-selected', 'true')
  const cards = page.getByRole('article')
  await expect(cards).toHaveCount(3)
  const first = cards.first()
  await expect(first).toContainText('来自公有库')
  await expect(first).toContainText('免费')
  await expect(first).toContainText(`简介：${'雨'.repeat(100)}...`)

  await service.setNextReply({ file: 'public_library.php', action: 'leave', lose: true })
  await first.getByRole('button', { name: '移出私有库' }).tap()
  await button(page, '确定').tap()
  await expect(page.getByText('来自公有库')).toBeHidden()
  await expect(cards).toHaveCount(2)
})

test('a public library is listed as soon as the user has joined it, and can be joined again after it was removed', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('joinedLibraries.1', [1])
  await open(page)
  const joined = page.getByRole('article').filter({ hasText: '来自公有库' })
  await joined.getByRole('button', { name: '查看详情' }).tap()
  await page.getByRole('button', { name: '宫宴下毒全流程·贰' }).tap()
  await button(page, '加入私有库').tap()
  await expect(page.getByText('加入成功')).toBeVisible()
  await page.goBack()
  await expect(joined).toHaveCount(2)

  const found = joined.filter({ hasText: '宫宴下毒全流程·叁' })
  async function joinFromPresets() {
    await button(page, '预设').tap()
    await button(page, '+ 新建预设').tap()
    await button(page, '点击配置私有库').tap()
    await page.getByRole('button', { name: '搜索公有库配置' }).tap()
    await page.getByPlaceholder('搜索公有库名称或描述...').fill('宫宴下毒全流程·叁')
    await button(page, '搜索').tap()
    await page.getByRole('button', { name: '宫宴下毒全流程·叁' }).tap()
    await button(page, '加入使用').tap()
    await expect(found).toBeVisible()
  }
  await joinFromPresets()
  await expect(page.getByRole('dialog', { name: '搜索公有库' })).toBeHidden()
  await button(page, '确定选择').tap()
  await page.getByRole('dialog', { name: '新建预设' }).getByRole('button', { name: '返回' }).tap()
  await page.getByRole('dialog', { name: '私有库预设' }).getByRole('button', { name: '关闭' }).last().tap()
  await found.getByRole('button', { name: '移出私有库' }).tap()
  await button(page, '确定').tap()
  await expect(found).toBeHidden()
  await joinFromPresets()
})

test('changes to an entry are kept until they are saved, even if its sheet is closed', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  const edit = (name: string) =>
    page.getByRole('article').filter({ hasText: name }).getByRole('button', { name: '编辑' }).tap()
  await edit('借火')
  const content = page.getByPlaceholder('描述这个桥段的具体内容')
  const risky = '15岁少年在桥头喝酒。'
  await content.fill(risky)
  await button(page, '保存').tap()
  await expect(page.getByText('内容包含敏感词汇，请重新输入')).toBeVisible()
  await expect(content).toHaveValue(risky)

  await content.fill('火光里有一道旧疤。')
  await page.goBack()
  await edit('当众对质')
  await expect(content).toHaveValue(/^主角在众人面前/)
  await page.goBack()
  await edit('借火')
  await service.setNextReply({
    file: 'private_library.php',
    action: 'update_scenario',
    body: { code: 500, msg: '稍后再试' },
  })
  await button(page, '保存').tap()
  await expect(page.getByText('稍后再试')).toBeVisible()
  await expect(content).toHaveValue('火光里有一道旧疤。')
  await service.setNextReply({ file: 'private_library.php', action: 'list', status: 500 })
  await button(page, '保存').tap()
  await expect(page.getByRole('article').filter({ hasText: '火光里有一道旧疤。' })).toBeVisible()
  await edit('借火')
  await expect(content).toHaveValue('火光里有一道旧疤。')
})

test('opening an entry does not show that the library is loading, and a public library that was just left stays out', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('joinedLibraries.1', [1])
  await open(page)
  const list = { file: 'private_library.php', action: 'list' }
  const spinner = page.getByText('加载中...')
  await expect(page.getByText('来自公有库')).toBeVisible()
  await service.setNextReply({ ...list, held: true })
  const request = page.waitForRequest(/private_library\.php\?action=list/)
  await button(page, '编辑').first().tap()
  await request
  await expect(spinner).toBeHidden()
  await button(page, '取消').tap()
  await service.release()

  // The reply to leaving the library is lost, so the app loads the lists to find out whether it has worked.
  await service.setNextReply({ file: 'public_library.php', action: 'leave', lose: true })
  await service.setNextReply({ ...list, held: true })
  await button(page, '移出私有库').tap()
  await button(page, '确定').tap()
  await expect(spinner).toBeVisible()
  await button(page, '编辑').first().tap()
  await service.release()
  await expect(page.getByText('移出成功')).toBeVisible()
})

test('a saved entry shows its new text, even if an older reply about the library arrives during the save', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  const file = 'private_library.php'
  const firstReply = page.waitForResponse(/private_library\.php\?action=list/)
  await open(page)
  const body = await (await firstReply).json()
  await service.setNextReply({ file, action: 'list', held: true, body })
  await button(page, '编辑').first().tap()
  await page.getByPlaceholder('描述这个桥段的具体内容').fill('火光里有一道旧疤。')
  await service.setNextReply({ file, action: 'update_scenario', delay: 500 })
  await service.setNextReply({ file, action: 'list', status: 500 })
  const save = page.waitForRequest(/update_scenario/)
  await button(page, '保存').tap()
  await save
  await service.release()
  await expect(page.getByRole('article').filter({ hasText: '火光里有一道旧疤。' })).toBeVisible()
})

test('a named collection of words (特色词汇) can contain several words, and a word that is typed twice is added to it only once', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page, 'vocabs')
  await button(page, '+ 新增特色词汇').tap()
  await page.getByPlaceholder('例如：搞笑滑稽').fill('雨声')
  await button(page, '创建').tap()
  await expect(page.getByText('请至少添加一个标签')).toBeVisible()
  const word = page.getByPlaceholder('输入内容后点击添加')
  for (const typed of ['淅沥', ' 淅沥 ']) {
    await word.fill(typed)
    await word.press('Enter')
    await expect(word).toHaveValue('')
  }
  // The user taps 创建 without adding this word with 添加 first. The word is saved all the same.
  await word.fill('滂沱')
  await service.setNextReply({ file: 'private_library.php', action: 'add_vocab', lose: true })
  await button(page, '创建').tap()
  const entry = page.getByRole('article').filter({ hasText: '雨声' })
  await expect(entry).toContainText('淅沥滂沱')
  expect(await service.requests('private_library.php', 'add_vocab')).toHaveLength(1)

  await service.setNextReply({ file: 'private_library.php', action: 'delete_vocab', status: 500 })
  await entry.getByRole('button', { name: '删除' }).tap()
  const box = page.getByRole('dialog', { name: '确认删除' })
  await box.getByRole('button', { name: '删除' }).tap()
  await expect(page.getByText('删除失败，请重试')).toBeVisible()
  await service.setNextReply({ file: 'private_library.php', action: 'delete_vocab', lose: true })
  await box.getByRole('button', { name: '删除' }).tap()
  await expect(entry).toBeHidden()
})

test('the user can save a selection of library entries as a preset, change it and delete it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await open(page)
  await button(page, '预设').tap()
  await button(page, '+ 新建预设').tap()
  await page.getByPlaceholder('请输入预设名称').fill('夜行常用')
  await button(page, '点击配置私有库').tap()
  await button(page, '跳过').tap()
  await expect(page.getByText('配置已更新')).toBeVisible()
  await button(page, '保存').tap()
  await expect(page.getByText('请配置私有库')).toBeVisible()

  const joined = page.getByRole('checkbox', { name: '宫宴下毒全流程' })
  const own = page.getByRole('checkbox', { name: '借火' })
  await button(page, '点击配置私有库').tap()
  await joined.tap()
  await own.tap()
  await button(page, '确定选择').tap()
  await service.setNextReply({ file: 'private_library.php', action: 'create_preset', lose: true })
  await button(page, '保存').tap()
  await expect(page.getByText('预设创建成功')).toBeVisible()
  expect(await service.requests('private_library.php', 'create_preset')).toHaveLength(1)
  await page.getByRole('button', { name: '夜行常用' }).first().tap()
  await button(page, '已配置（点击修改）').tap()
  await expect(joined).toBeChecked()
  await expect(own).toBeChecked()

  // Meanwhile the user has stopped using the public library 宫宴下毒全流程, so it can no longer be chosen.
  await page.getByRole('button', { name: '关闭' }).last().tap()
  await service.set('joinedLibraries.1', [])
  await button(page, '已配置（点击修改）').tap()
  await expect(own).toBeChecked()
  await expect(joined).toHaveCount(0)
  await button(page, '确定选择').tap()
  await button(page, '保存').tap()
  await expect(page.getByText('预设更新成功')).toBeVisible()
  expect(await service.get('presets.3.config')).toMatchObject({
    public_libraries: [],
    private_libraries: { scenarios: [{ name: '借火', is_public: false }] },
  })

  await service.setNextReply({ file: 'private_library.php', action: 'delete_preset', lose: true })
  await button(page, '删除夜行常用').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('预设删除成功')).toBeVisible()
  await expect(button(page, '删除夜行常用')).toBeHidden()
})

test('a saved selection of writing materials (预设) keeps its public libraries even if their list fails to load at first', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await service.set('presets.1.config', { public_libraries: [1, 2] })
  await open(page)
  await button(page, '预设').tap()
  await page.getByRole('button', { name: '悬疑常用' }).first().tap()
  const refusal = { code: 500, msg: '公有库太忙' }
  await service.setNextReply({ file: 'public_library.php', action: 'get_my_list', body: refusal })
  await button(page, '已配置（点击修改）').tap()
  await button(page, '确定选择').tap()
  await expect(page.getByText(refusal.msg)).toHaveCount(2)
  await button(page, '重新加载').tap()
  await expect(page.getByRole('checkbox', { name: '宫宴下毒全流程' })).toBeChecked()
  await button(page, '确定选择').tap()
  await button(page, '保存').tap()
  await expect(page.getByText('预设更新成功')).toBeVisible()
  expect((await service.get('presets.1.config')).public_libraries).toEqual([numeric(1), numeric(2)])
})
