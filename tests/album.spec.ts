import type { Page } from '@playwright/test'
import { button, expect, signIn, test, type Service } from './scene'

const file = 'character_creator.php'
const picture = (page: Page) => page.getByRole('dialog').getByRole('figure')

async function openAlbum(page: Page, service: Service, id: number) {
  await signIn(page, service)
  await page.goto(`/#/pages/character-detail/character-detail?id=${id}`)
  await button(page, '相册').tap()
}

test('in the album of a character, portraits that load late do not replace the open tab 收集册, and a double tap downloads a picture only once', async ({
  page,
  service,
}) => {
  await service.setNextReply({ file, action: 'get_character_portraits', held: true })
  const late = page.waitForResponse(/get_character_portraits/)
  await openAlbum(page, service, 46)
  await page.getByRole('tab', { name: '收集册' }).tap()
  await expect(picture(page)).toContainText('借来的伞')
  await service.release()
  await late
  await expect(picture(page)).toContainText('借来的伞')
  await page.getByText('加载更多').tap()
  await expect(page.getByText('1 / 30')).toBeVisible()

  const downloads: string[] = []
  page.on('download', (download) => downloads.push(download.suggestedFilename()))
  await button(page, '下载此图').dblclick()
  await expect(page.getByText('已保存到相册')).toBeVisible()
  expect(downloads).toHaveLength(1)
  await button(page, '我知道了').tap()

  await page.getByRole('tab', { name: '立绘' }).tap()
  await expect(picture(page)).toContainText('当前展示立绘')
  await expect(button(page, '下载此立绘')).toBeVisible()
  await expect(button(page, '设为展示立绘')).toBeHidden()
})

test('the album still shows the portrait while two apps share the screen', async ({ page, service }) => {
  await page.setViewportSize({ width: 390, height: 420 })
  await openAlbum(page, service, 1)
  const portrait = picture(page).getByRole('img')
  await expect(portrait).toBeVisible()
  expect((await portrait.boundingBox())!.height).toBeGreaterThan(100)
})

test('the creator chooses which portrait represents the character, and can open one to edit it', async ({
  page,
  service,
}) => {
  await openAlbum(page, service, 1)
  await button(page, '下一张').tap()
  await expect(picture(page)).not.toContainText('当前展示立绘')
  await service.setNextReply({
    file,
    action: 'set_display_portrait',
    body: { code: 400, msg: '立绘还在审核中' },
  })
  await button(page, '设为展示立绘').tap()
  await expect(page.getByText('立绘还在审核中')).toBeVisible()
  await expect(picture(page)).not.toContainText('当前展示立绘')
  await service.setNextReply({ file, action: 'set_display_portrait', lose: true })
  await button(page, '设为展示立绘').tap()
  await expect(page.getByText('已设为展示立绘')).toBeVisible()
  await expect(picture(page)).toContainText('当前展示立绘')
  await button(page, '下一张').tap()
  await expect(picture(page)).not.toContainText('当前展示立绘')

  await button(page, '编辑此立绘').tap()
  await expect(page).toHaveURL(/edit=1&character_id=1&mode=edit_portrait&portrait_id=1000$/)
})
