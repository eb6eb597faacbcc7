import type { Page } from '@playwright/test'
import { expect, signIn, tap, test, type Service } from './scene'

const endpoint = 'book_analysis_v3.php'
const enter = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).tap()
const passage = (page: Page) => page.getByPlaceholder('请粘贴小说内容（最多3万字）...')
const result = (page: Page) => page.getByRole('dialog', { name: '拆书结果' })
const started = async (service: Service, action: string) => (await service.requests(endpoint, action)).length

const startScene = '开始拆书 - 消耗2000字'
const startBook = '开始拆书 - 消耗10000字'

async function openPage(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/review/review')
}

async function nameBook(page: Page, title: string) {
  await enter(page, '全本拆书')
  await page.getByPlaceholder('请输入书名').fill(title)
  await page.getByPlaceholder('请输入作者').fill('陆听潮')
}

test('the analysis of a scene may take nine minutes, and its writing style can be saved to the private library', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openPage(page, service)
  await enter(page, '场景拆书')
  await page.getByRole('radio', { name: '学对话' }).tap()
  await passage(page).fill('雨'.repeat(99))
  await tap(page, startScene)
  await expect(page.getByText('小说内容不能为空或太短')).toBeVisible()
  expect(await started(service, 'analyze_scene')).toBe(0)

  await passage(page).fill('雨'.repeat(100))
  await service.setNextReply({ file: endpoint, action: 'analyze_scene', held: true })
  await tap(page, startScene)
  await expect(page.getByText('正在提取写作技巧和模板')).toBeVisible()
  await expect.poll(() => started(service, 'analyze_scene')).toBe(1)
  await page.clock.fastForward('09:00')
  await service.release()
  await expect(result(page)).toContainText('对话分析')

  await tap(page, '保存到私有库')
  await expect(page.getByRole('dialog', { name: '创建成功！' })).toBeVisible()
  await tap(page, '前往查看')
  await expect(page.getByRole('tab', { name: '写作风格', selected: true })).toBeVisible()
  const { writing_style } = await service.get('analyses.25.result')
  await expect(page.getByRole('main').getByText(writing_style)).toBeVisible()
})

test('if no reply to the analysis of a book has arrived, the user is asked before the same analysis starts again', async ({
  page,
  service,
}) => {
  await openPage(page, service)
  await nameBook(page, '归舟记')
  await expect.poll(() => started(service, 'get_history_list')).toBe(1)
  await service.setNextReply({ file: endpoint, action: 'analyze_full', lose: true })
  await tap(page, startBook)
  await expect(result(page)).toContainText('作者：陆听潮')
  expect(await started(service, 'analyze_full')).toBe(1)
  await tap(page, '返回')

  // This analysis is not in the history, but the service may still be working on it.
  await nameBook(page, '沉灯录')
  await service.setNextReply({ file: endpoint, action: 'analyze_full', drop: true })
  await tap(page, startBook)
  await expect(page.getByText('没有收到答复')).toContainText('完成后会出现在“拆书历史”中')
  await tap(page, '我知道了')
  // The app remembers the analysis after a restart, too.
  await page.goto('about:blank')
  await page.goto('/#/pages/review/review')
  await nameBook(page, '沉灯录')
  await tap(page, startBook)
  await expect(page.getByText('重新开始将再次消耗字数')).toBeVisible()
  await expect(page.getByText('正在分析整本书的结构和技巧')).toBeHidden()
  await tap(page, '再等等')
  expect(await started(service, 'analyze_full')).toBe(2)
  await service.setNextReply({ file: endpoint, action: 'analyze_full', held: true })
  await tap(page, startBook, '重新开始')
  await expect(page.getByText('正在分析整本书的结构和技巧')).toBeVisible()
  await page.goBack()
  await tap(page, '离开')
  await expect(page).not.toHaveURL(/review/)
  await service.release()
  await expect.poll(() => service.get('analyses.26.book_title')).toBe('沉灯录')
  await page.goto('/#/pages/review/review')
  await nameBook(page, '沉灯录')
  await tap(page, startBook)
  await expect(result(page)).toContainText('作者：陆听潮')
  expect(await started(service, 'analyze_full')).toBe(3)
  await tap(page, '返回')
  await enter(page, '拆书历史')
  await expect(page.getByRole('dialog', { name: '拆书历史' }).getByText('沉灯录')).toBeVisible()
})

test('the history lists all book analyses, and if the user taps two of them, the second one opens, with its own story ideas', async ({
  page,
  service,
}) => {
  await openPage(page, service)
  await service.setNextReply({ file: endpoint, action: 'get_history_list', status: 500 })
  await enter(page, '拆书历史')
  await tap(page, '加载失败，点击重试')
  await page.getByRole('article').last().scrollIntoViewIfNeeded()
  await expect(page.getByRole('article')).toHaveCount(24)
  const open = (title: string) =>
    page.getByRole('article').filter({ hasText: title }).first().getByRole('button', { name: '查看' }).tap()
  await service.setNextReply({ file: endpoint, action: 'get_history_detail', held: true })
  await open('万灯照夜')
  await expect.poll(() => started(service, 'get_history_detail')).toBe(1)
  await open('渡口旧账')
  await expect(result(page)).toContainText('《渡口旧账》')
  const late = page.waitForResponse(/get_history_detail/)
  await service.release()
  await late
  await tap(page, '仿写该小说')
  await expect(page.getByText('您保存的仿写思路')).toBeVisible()
  await tap(page, '关闭')
  await expect(result(page)).toContainText('《渡口旧账》')
  await tap(page, '返回')

  await nameBook(page, '归舟记')
  await tap(page, startBook, '仿写该小说', '开始生成')
  await expect(page.getByText('第 1/10 次')).toBeVisible()
  // The phone closes the app before the user has saved the idea.
  await page.goto('about:blank')
  await page.goto('/#/pages/review/review')
  await enter(page, '拆书历史')
  await open('归舟记')
  await tap(page, '仿写该小说')
  await expect(page.getByText('第 1/10 次')).toBeVisible()
  await service.setNextReply({ file: endpoint, action: 'save_imitation', status: 500 })
  await tap(page, '确认保存')
  await expect(page.getByText('保存失败，请重试')).toBeVisible()
  await tap(page, '确认保存')
  await expect(page.getByText('您保存的仿写思路')).toBeVisible()
  expect(await service.get('analyses.25.imitation_thinking')).toContain('守灯人')
})

test('a scene can be read from a text file in any encoding, and an empty file leads to a hint to paste the text', async ({
  page,
  service,
}) => {
  await openPage(page, service)
  await enter(page, '场景拆书')
  await page.getByRole('tab', { name: '上传txt' }).tap()
  async function pick(name: string, buffer: Buffer) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByText(name).tap()
    await (await chooser).setFiles({ name: '渡口.txt', mimeType: 'text/plain', buffer })
  }

  await pick('选择txt文件', Buffer.alloc(0))
  await expect(page.getByText('上传不可用')).toBeVisible()
  await tap(page, '取消')
  // The word 渡口 in the encoding GB18030.
  await pick('选择txt文件', Buffer.from('b6c9bfda'.repeat(60), 'hex'))
  await expect(page.getByText('字数：120字')).toBeVisible()
  await page.getByRole('tab', { name: '粘贴内容' }).tap()
  await expect(passage(page)).toHaveValue('渡口'.repeat(60))

  await page.getByRole('tab', { name: '上传txt' }).tap()
  // The app only reads the start of a large file. Here, that part ends between the bytes of a Chinese letter.
  await pick('重新选择文件', Buffer.from(`TXT${'灯\r\n'.repeat(200_000)}`))
  await expect(page.getByText('已读取30000字')).toBeVisible()

  const refusal = { code: 403 }
  await service.setNextReply({ file: endpoint, action: 'analyze_scene', body: refusal })
  await tap(page, startScene)
  await expect(page.getByText('该功能需要开通会员才能使用')).toBeVisible()
  await tap(page, '去开通')
  await expect(page).toHaveURL(/vip\/vip/)
  await page.goto('/#/pages/review/review')
  await enter(page, '场景拆书')
  await expect(passage(page)).toHaveValue(/^TXT灯\n灯/)
})
