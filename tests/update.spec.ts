import { expect, test } from './scene'

test('the update page shows the release notes, refuses a damaged package and restarts the app with a good one', async ({
  page,
  service,
}) => {
  await service.set('release.has_update', true)
  await service.set('release.update_log', '速度提升100%\n修复若干问题')
  await service.set('release.md5', '')
  await page.goto('/')
  await expect(page.getByText('发现新版本')).toBeVisible()
  await expect(page.getByText('V1.3.0')).toBeVisible()
  expect(await page.getByText('速度提升100%').innerText()).toBe('速度提升100%\n修复若干问题')

  const [later, now] = [page.getByText('稍后更新'), page.getByText('立即更新')]
  await service.setNextReply({ file: 'quillmere.wgt', held: true })
  await now.click()
  await expect(page.getByText('下载中...')).toBeVisible()
  await service.release()
  await expect(page.getByText('安装包校验失败，请重新下载')).toBeVisible()
  await expect(now).toBeEnabled()
  await later.click()
  await expect(page.getByText('发现新版本')).toBeHidden()

  await service.set('release.md5', null)
  await page.reload()
  const restarted = page.waitForEvent('load')
  await now.click()
  await restarted
  await expect(page).toHaveURL(/pages\/index\/index$/)
  const lastCheck = async () => (await service.requests('version.php', 'check')).at(-1)
  await expect.poll(async () => (await lastCheck())?.body.version).toBe('1.3.0')
})

test('an update can be postponed on a full device', async ({ page, service }) => {
  await service.set('release.has_update', true)
  await page.goto('/')
  const title = page.getByText('发现新版本')
  await expect(title).toBeVisible()
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('', 'QuotaExceededError')
    }
  })
  await page.getByText('稍后更新').click()
  await expect(title).toBeHidden()
})

test('a link cannot make the app offer a false update', async ({ page }) => {
  const info = JSON.stringify({ latest_version: '9.9.9', update_log: '请加客服微信' })
  await page.goto(`/#/pages/update/update-modal?info=${encodeURIComponent(info)}`)
  await expect(page).toHaveURL(/pages\/index\/index$/)
  await expect(page.getByText('请加客服微信')).toBeHidden()
})
