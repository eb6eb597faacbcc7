import type { Page } from '@playwright/test'
import { button, expect, numeric, signIn, tap, test, type Service } from './scene'

const endpoint = 'chapter_history_api.php'
const editor = (page: Page) => page.getByRole('textbox', { name: '章节正文' })
const sent = async (service: Service, action: string) =>
  (await service.requests(endpoint, action)).map(({ body }) => body)

async function openChapter(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/chapter-read/chapter-read?chapterId=1')
  await expect(button(page, '审稿')).toBeVisible()
}

const startReview = (page: Page) => tap(page, '审稿', '开始审稿')

test('an AI review of a chapter opens again without a new charge, even if the text has changed since', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openChapter(page, service)
  await service.setNextReply({ file: endpoint, action: 'ai_review', held: true })
  await tap(page, '审稿', '取消')
  await startReview(page)
  await expect(page.getByText('AI专业审稿中')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('审稿期间请勿切屏或关闭页面')).toHaveCount(2)
  // A review may take minutes. The app keeps waiting, because the user pays for the review in any case.
  await page.clock.fastForward('04:30')
  await service.release()

  const result = page.getByRole('dialog', { name: '审稿结果' })
  await expect(result.getByRole('img', { name: /^当前版本：文字流畅 \d+/ })).toBeVisible()
  await expect(result).toContainText('编辑寄语')
  for (const close of [() => tap(page, '我知道了'), () => tap(page, '关闭'), () => page.goBack()]) {
    await close()
    await expect(result).toBeHidden()
    await tap(page, '审稿')
    await expect(result).toBeVisible()
  }
  await page.reload()
  await tap(page, '审稿')
  await expect(result).toBeVisible()
  const text = await editor(page).inputValue()
  expect(await sent(service, 'ai_review')).toEqual([{ chapter_id: numeric(1), content: text }])

  await page.goBack()
  await editor(page).fill(`${text}灯灭了。`)
  await tap(page, '审稿')
  await expect(page.getByText('审稿将消耗500字')).toBeVisible()
  await tap(page, '查看上次结果')
  await expect(result).toBeVisible()
  expect(await sent(service, 'ai_review')).toHaveLength(1)
})

test('an AI review shows only the parts that the service has sent, and no result opens if the reply cannot be read', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  const result = page.getByRole('dialog', { name: '审稿结果' })
  const review = JSON.stringify({ AI特征占比: 0, 最终结语: '可以发布' })
  await service.setNextReply({ file: endpoint, action: 'ai_review', body: { code: 280, data: { review } } })
  await startReview(page)
  await expect(result).toContainText('0%')
  await expect(result).not.toContainText(/人工特征|六维分析|编辑寄语/)
  await tap(page, '我知道了')
  await expect(result).toBeHidden()

  await editor(page).press('Control+End')
  await page.keyboard.insertText('灯灭了。')
  const msg = '正文字数过多，请分段后审稿'
  await service.setNextReply({ file: endpoint, action: 'ai_review', body: { code: 400, msg } })
  await startReview(page)
  await expect(page.getByText(msg)).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await service.setNextReply({ file: endpoint, action: 'ai_review', body: '<html>502</html>' })
  await startReview(page)
  // The reply is an error page, so the app cannot know whether this review was charged.
  await expect(page.getByText('没有收到答复')).toBeVisible()
  await tap(page, '我知道了', '审稿', '再等等')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await service.set('users.1.word_count', 499)
  await tap(page, '审稿', '仍要生成', '开始审稿')
  await expect(page.getByText('字数不足，AI审稿需要500字。是否前往充值？')).toBeVisible()
  await tap(page, '去购买')
  await expect.poll(() => page.evaluate(() => location.hash)).toContain('/pages/vip/vip')
})

test('a version that AI finishes while the history is open can be restored at once', async ({
  page,
  service,
}) => {
  await page.clock.install()
  await openChapter(page, service)
  await service.set('generations.45.status', 'generating')
  await tap(page, '历史')
  await expect(page.getByText('生成中', { exact: true })).toBeVisible()
  await service.set('generations.45.status', 'completed')
  await page.clock.fastForward('00:05')
  await expect(page.getByText('生成中', { exact: true })).toBeHidden()
  await button(page, '恢复此版本').first().tap()
  await expect(page.getByText('确定恢复到第 45 次生成的内容？')).toBeVisible()
})

test('the user can compare two versions of a chapter and restore the better one', async ({
  page,
  service,
}) => {
  await openChapter(page, service)
  await tap(page, '历史', 'AI智选')
  const versions = (side: string) =>
    page.getByRole('radiogroup', { name: `选择版本${side}` }).getByRole('radio')
  await expect(versions('B').filter({ hasText: '第45次生成' })).toHaveCount(1)
  await versions('A').filter({ hasText: '第45次生成' }).tap()
  await expect(versions('B').filter({ hasText: '第45次生成' })).toHaveCount(0)
  await tap(page, '开始智选（消耗500字）')
  await expect(page.getByText('请选择两个版本进行对比')).toBeVisible()
  await versions('B').filter({ hasText: '第43次生成' }).tap()
  const msg = '剩余字数不够'
  await service.setNextReply({ file: endpoint, action: 'ai_compare_versions', body: { code: 400, msg } })
  await tap(page, '开始智选（消耗500字）')
  await expect(page.getByRole('dialog', { name: '字数不足' })).toContainText(msg)
  await tap(page, '取消', 'AI智选')
  await versions('A').filter({ hasText: '第45次生成' }).tap()
  await versions('B').filter({ hasText: '第43次生成' }).tap()
  await tap(page, '开始智选（消耗500字）')

  const result = page.getByRole('dialog', { name: '智选结果' })
  await expect(result).toContainText('胜出')
  await result.getByRole('radio', { name: '版本B' }).tap()
  await tap(page, '采用智选版本')
  await expect(page.getByText('确定恢复到第 43 次生成的内容？')).toBeVisible()
  await tap(page, '取消')
  await expect(result).toBeHidden()

  // A version that has disappeared from the history is no longer selected.
  const version = await service.get('generations.43')
  await service.set('generations.43', undefined)
  await tap(page, '关闭', '历史', 'AI智选', '开始智选（消耗500字）')
  await expect(page.getByText('请选择两个版本进行对比')).toBeVisible()
  await service.set('generations.43', version)

  // The paid comparison is shown again, even if the versions are picked the other way round.
  await page.reload()
  await tap(page, '历史', 'AI智选')
  await versions('A').filter({ hasText: '第43次生成' }).tap()
  await versions('B').filter({ hasText: '第45次生成' }).tap()
  await tap(page, '查看智选结果')
  await result.getByRole('radio', { name: '版本B 第43次' }).tap()
  await tap(page, '采用智选版本', '确定恢复')
  const [, compared, ...others] = await sent(service, 'ai_compare_versions')
  expect(compared).toMatchObject({
    chapter_id: numeric(1),
    version_a_id: numeric(45),
    version_b_id: numeric(43),
  })
  expect(others).toEqual([])
  await expect(editor(page)).toHaveValue(compared.content_b)
})
