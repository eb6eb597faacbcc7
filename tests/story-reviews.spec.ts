import type { Page } from '@playwright/test'
import {
  button,
  expect,
  errorAfterSuccess,
  numeric,
  timeoutAfterSuccess,
  signIn,
  tap,
  test,
  type Service,
} from './scene'

const endpoint = 'short_story_history_api.php'
const editor = (page: Page) => page.getByRole('textbox', { name: '短篇正文' })
const latestVersion = 90

async function openStory(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await expect(editor(page)).toBeVisible()
}

/** Restores an earlier version of a story. The reply is lost. Returns the text that the editor still shows. */
async function restoreWithLostReply(page: Page, service: Service) {
  await openStory(page, service)
  const oldText = await editor(page).inputValue()
  await service.setNextReply({ file: endpoint, action: 'restore_generation_version', ...timeoutAfterSuccess })
  await tap(page, '历史')
  await button(page, '恢复此版本').first().tap()
  await tap(page, '确定恢复')
  await expect(page.getByText('恢复失败')).toBeVisible()
  return oldText
}

test('restoring an earlier version of a story also saves it, and the text that it has replaced can be brought back', async ({
  page,
  service,
}) => {
  await service.set(`generations.${latestVersion}.content`, 'a*b\n\n\nc')
  await openStory(page, service)
  const oldText = await editor(page).inputValue()
  await tap(page, '历史')
  await expect(page.getByText('(共 45 次)')).toBeVisible()
  await button(page, '恢复此版本').first().tap()
  await tap(page, '确定恢复')
  await expect(page.getByText('恢复成功')).toBeVisible()
  await expect(editor(page)).toHaveValue('a b\n\nc')

  await tap(page, '返回')
  await expect(page).toHaveURL(/novels\/novels/)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(oldText)
  await tap(page, '返回')
  await expect(page.getByRole('dialog', { name: '未保存的修改' })).toBeVisible()
})

test('if the reply to restoring an earlier version of a story is lost, the editor keeps its current text, and the user can save this text when leaving', async ({
  page,
  service,
}) => {
  const oldText = await restoreWithLostReply(page, service)
  await tap(page, '关闭', '返回', '保存后离开')
  await expect(page).toHaveURL(/novels\/novels/)
  expect(await service.get('novels.3.content')).toBe(oldText)
})

test('if the reply to restoring an earlier version of a story is lost and the user leaves without saving, the text that it has replaced can be brought back', async ({
  page,
  service,
}) => {
  const oldText = await restoreWithLostReply(page, service)
  await tap(page, '关闭', '返回', '直接离开')
  await expect(page).toHaveURL(/novels\/novels/)
  await page.goto('/#/pages/short-story/short-story?id=3')
  await expect(editor(page)).not.toHaveValue(oldText)
  await tap(page, '历史', '换回此正文')
  await expect(editor(page)).toHaveValue(oldText)
})

test('if an earlier version cannot be restored, the user can leave the page without a question about unsaved changes', async ({
  page,
  service,
}) => {
  const [id, status] = [latestVersion + 1, 'generating']
  const version = {
    id,
    status,
    scope: 'short:3',
    generation_no: 46,
    created_at: '',
    content: '',
    word_count: 0,
  }
  await service.set(`generations.${id}`, version)
  await openStory(page, service)
  const body = { msg: '该版本已被清理' }
  await service.setNextReply({ file: endpoint, action: 'restore_generation_version', status: 404, body })
  await tap(page, '历史')
  await expect(page.getByText('生成中')).toBeVisible()
  await button(page, '恢复此版本').first().tap()
  await tap(page, '确定恢复')
  await expect(page.getByText(body.msg)).toBeVisible()
  await tap(page, '关闭', '返回')
  await expect(page).toHaveURL(/novels\/novels/)
})

test('an AI review of a story shows its result, the reason for a failure, or an offer to buy credits', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await service.setNextReply({
    file: endpoint,
    action: 'ai_review',
    body: { code: 200, data: { review: '{"综合' } },
  })
  await tap(page, '审稿', '开始审稿')
  await expect(page.getByText('审稿失败', { exact: true })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const msg = '剩余字数不够'
  await service.setNextReply({ file: endpoint, action: 'ai_review', body: { code: 400, msg } })
  await tap(page, '审稿', '开始审稿')
  await expect(page.getByRole('dialog', { name: '字数不足' })).toContainText(msg)
  await tap(page, '取消')

  await tap(page, '审稿', '开始审稿')
  await expect(page.getByRole('dialog', { name: '审稿结果' })).toContainText('编辑寄语')
  const sent = await service.requests(endpoint, 'ai_review')
  expect(sent.at(-1)!.body).toEqual({ novel_id: '3', content: await editor(page).inputValue() })
})

test('after an error that may have cost credits, the user is asked before paying for another review', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  const review = { file: endpoint, action: 'ai_review' }
  await service.setNextReply({ ...review, status: 500, body: { code: 500, msg: '字数不足，请购买字包' } })
  await tap(page, '审稿', '开始审稿')
  await expect(page.getByText('字数不足，请购买字包')).toBeVisible()
  await service.setNextReply({ ...review, ...errorAfterSuccess, body: { msg: '服务器繁忙' } })
  await tap(page, '审稿', '开始审稿')
  await expect(page.getByText('服务器繁忙')).toBeVisible()
  await tap(page, '审稿')
  await expect(page.getByRole('dialog')).toContainText('上次没有收到结果')
  await tap(page, '再等等')
  expect(await service.requests(endpoint, 'ai_review')).toHaveLength(2)
})

test('AI compares two versions of a story, and the user restores the better one', async ({
  page,
  service,
}) => {
  await openStory(page, service)
  await tap(page, '历史', 'AI智选')
  for (const [side, version] of [
    ['A', '第45次生成'],
    ['B', '第43次生成'],
  ])
    await page
      .getByRole('radiogroup', { name: `选择版本${side}` })
      .getByRole('radio')
      .filter({ hasText: version })
      .tap()
  await service.setNextReply({
    file: endpoint,
    action: 'ai_compare',
    body: { code: 200, data: '版本B更紧凑。' },
  })
  await tap(page, '开始智选（消耗500字）')
  const result = page.getByRole('dialog', { name: '智选结果' })
  await expect(result).toContainText('版本B更紧凑。')
  await result.getByRole('radio', { name: '版本B' }).tap()
  await tap(page, '使用选中版本', '确定恢复')
  await expect(page.getByText('恢复成功')).toBeVisible()
  const [compared] = await service.requests(endpoint, 'ai_compare')
  expect(compared!.body).toMatchObject({
    novel_id: '3',
    version_a_id: numeric(latestVersion),
    version_b_id: numeric(latestVersion - 2),
  })
  await expect(editor(page)).toHaveValue(compared!.body.content_b)
})
