import type { Page } from '@playwright/test'
import { create } from 'qrcode'
import { logIn } from './log-in'
import { button, expect, signIn, test } from './scene'

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

test('the QR code contains the copied invitation link, and neither is offered if the invitation code fails to load', async ({
  page,
  service,
}) => {
  const code = page.getByRole('img', { name: '二维码' })
  await signIn(page, service)
  await service.setNextReply({ file: 'team.php', action: 'info', status: 500, times: 3 })
  await page.goto('/#/pages/invite/invite')
  await expect(page.getByText('余额—')).toBeVisible()
  for (const label of ['分享链接', '邀请二维码']) {
    await button(page, label).click()
    await expect(page.getByText('邀请码获取失败，请稍后重试')).toBeVisible()
    await button(page, '我知道了').click()
  }
  await expect(page.getByText('复制成功')).toBeHidden()
  await expect(code).toBeHidden()

  await button(page, '分享链接').click()
  await expect(page.getByText('抓紧去分享吧！')).toBeVisible()
  const link = await page.evaluate(() => navigator.clipboard.readText())
  expect(link).toMatch(/^http.+\/#\/register\?invite=QM0001$/)
  await button(page, '知道了').click()
  await button(page, '邀请二维码').click()
  await expect(code).toBeVisible()
  const { modules } = create(link, { errorCorrectionLevel: 'H' })
  const drawn = await code.evaluate((canvas: HTMLCanvasElement, count) => {
    const pen = canvas.getContext('2d')!
    const margin = canvas.width / 18
    const pixel = (index: number) =>
      Math.floor(margin + ((index + 0.5) * (canvas.width - 2 * margin)) / count)
    return Array.from({ length: count * count }, (_, index) => {
      const [red] = pen.getImageData(pixel(index % count), pixel(Math.floor(index / count)), 1, 1).data
      return red < 128 ? 1 : 0
    })
  }, modules.size)
  expect(drawn).toEqual([...modules.data])
})

const rewards = [
  { file: 'index.php', action: 'invite_reward_config' },
  { file: 'team.php', action: 'levels' },
]
async function seeRewards(page: Page) {
  await expect(page.getByText(/好友通过你的邀请码注册成功/)).toBeVisible()
  await expect(page.getByText(/作为返佣/)).toBeVisible()
}

test('the rewards for invitations appear after the user has renewed an expired login', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  for (const call of rewards) await service.setNextReply({ ...call, status: 401, body: { code: 401 } })
  await page.goto('/#/pages/invite/invite')
  await expect(page.getByText('登录已过期，请重新登录')).toBeVisible()
  await logIn(page)
  await seeRewards(page)
})

test('retrying an invitation page that failed to load also loads the rewards', async ({ page, service }) => {
  await signIn(page, service)
  for (const call of [{ file: 'team.php', action: 'info' }, ...rewards])
    await service.setNextReply({ ...call, status: 500 })
  await page.goto('/#/pages/invite/invite')
  await page.getByText('加载失败，点击重试').click()
  await seeRewards(page)
})
