import { expect, signIn, test } from './scene'

/**
 * Removes the functions that are missing in the oldest supported browsers: iOS 15.5 and version 108 of the Android
 * web view.
 */
test.beforeEach(({ page }) =>
  page.addInitScript(() => {
    const lacks: [object, string[]][] = [
      [URL, ['canParse', 'parse']],
      [Array, ['fromAsync']],
      [Array.prototype, ['toReversed', 'toSorted', 'toSpliced', 'with']],
      [String.prototype, ['isWellFormed', 'toWellFormed']],
      [Object, ['groupBy']],
      [Map, ['groupBy']],
      [Promise, ['withResolvers', 'try']],
      [AbortSignal, ['any', 'timeout']],
      [Set.prototype, ['union', 'difference', 'intersection', 'isSubsetOf', 'isSupersetOf']],
      [globalThis, ['navigation', 'requestIdleCallback', 'scheduler', 'Iterator']],
    ]
    for (const [owner, names] of lacks) for (const name of names) Reflect.deleteProperty(owner, name)
  }),
)

test('on the oldest supported phones, users can pay, read the privacy policy and see the graph of characters', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/vip/vip')
  await expect(page.getByText('已选：创作月卡')).toBeVisible()
  await page.getByText('点击即表示您已阅读并同意协议内容').tap()
  await page.getByRole('button', { name: /^确认开通 - ¥/ }).tap()
  await page.getByRole('button', { name: '立即支付' }).tap()
  await page.getByText('支付成功（9000）').tap()
  await expect(page.getByText('支付成功', { exact: true })).toBeVisible()

  await page.goto('about:blank')
  await page.goto('/#/pages/profile/profile')
  await page.getByText('隐私协议').tap()
  await expect(page.frameLocator('iframe').getByText('一、权限说明')).toBeVisible()
  await page.goBack()
  await expect(page.locator('iframe')).toBeHidden()

  await page.goto('about:blank')
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await page.getByRole('tab', { name: '角色' }).tap()
  await page.getByRole('tab', { name: '关系网' }).tap()
  await expect(page.locator('.graph canvas')).toBeVisible()
  await page.getByRole('tab', { name: '大纲' }).tap()
  await expect(page.locator('.graph canvas')).toBeHidden()
})

test('on a phone that is too old for the app, the user learns what to update', async ({ page }) => {
  await page.addInitScript(() => Reflect.deleteProperty(HTMLElement.prototype, 'inert'))
  await page.goto('/')
  await expect(page.getByText('请更新到 iOS 15.5 或更高版本后重试')).toBeVisible()
})
