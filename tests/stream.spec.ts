import { test } from './hosted'
import { expect, signIn } from './scene'

test('the user agrees to the price of a text, which then appears while it is being written', async ({
  page,
  service,
}) => {
  await service.set('stream.pause', 40)
  await signIn(page, service)
  await page.goto('/#/pages/stream/stream')
  const generate = page.getByRole('button', { name: '生成背景' })
  const text = page.getByRole('article')

  await generate.tap()
  await expect(page.getByText(/^本次配置费用 500 字包。\n当前可用 \d+ 字包。$/)).toBeVisible()
  await page.getByRole('button', { name: '取消' }).tap()
  await expect(page.getByText('已取消生成')).toBeVisible()
  expect(await service.requests('novel.php')).toHaveLength(0)

  await generate.tap()
  await page.getByRole('button', { name: '确认生成' }).tap()
  await expect(text).not.toBeEmpty()
  const beginning = await text.innerText()
  await expect(page.getByText('生成中')).toBeVisible()
  await expect(page.getByText('已完成')).toBeVisible()
  const whole = await text.innerText()
  expect(whole.startsWith(beginning)).toBe(true)
  expect(whole.length).toBeGreaterThan(beginning.length)
  expect(whole).not.toContain('\ufffd')
})
