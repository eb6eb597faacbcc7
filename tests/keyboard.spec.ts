import type { Page } from '@playwright/test'
import { button, expect, signIn, test } from './scene'

const focusIsIn = (page: Page) =>
  page.getByRole('dialog').evaluate((sheet) => sheet.contains(document.activeElement))

test('the Tab key does not leave an open sheet, Escape closes it, and the focus returns to the button', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  const opener = page.getByRole('button', { name: '评论', exact: true })
  await opener.focus()
  for (const round of ['first', 'second']) {
    await page.keyboard.press('Enter')
    await expect(page.getByRole('dialog').getByRole('article').first()).toBeVisible()
    for (const key of ['Shift+Tab', 'Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
      await page.keyboard.press(key)
      expect(await focusIsIn(page), `${key}, ${round} opening`).toBe(true)
    }
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toBeHidden()
    await expect(opener).toBeFocused()
  }
})

for (const [path, name] of [
  ['world-detail/world-detail', '查看完整地图'],
  ['story-detail/story-detail', '查看封面'],
  ['moment-detail/moment-detail', '查看图片'],
] as const)
  test(`${name} moves the focus to the picture, and closing it, also with Escape, moves the focus back`, async ({
    page,
    service,
  }) => {
    await signIn(page, service)
    await page.goto(`/#/pages/${path}?id=1`)
    const opener = page.getByRole('button', { name })
    await opener.press('Enter')
    const picture = page.getByRole('dialog')
    await expect(picture).toBeFocused()
    await page.keyboard.press('Shift+Tab')
    expect(await focusIsIn(page)).toBe(true)
    await button(picture, /返回|关闭/).tap()
    await expect(opener).toBeFocused()

    await opener.press('Enter')
    await expect(picture).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(picture).toBeHidden()
    await expect(opener).toBeFocused()
  })

test('the dialog about the username gets the focus, and Escape closes it before the sheet that it covers', async ({
  page,
  service,
}) => {
  await service.set('users.1.username', '用户_13800000000')
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '添加故事').first().press('Enter')
  const gate = page.getByRole('dialog', { name: '需要先修改用户名' })
  await expect(gate).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(gate).toBeHidden()
})

test('if a required field is empty, the sheet says so and the field keeps the focus', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/novel-detail/novel-detail?id=1')
  await page.getByRole('button', { name: '新增分卷' }).click()
  const field = page.getByPlaceholder('请输入分卷名称')
  await field.press('Enter')
  await expect(page.getByText('请输入分卷名称')).toBeVisible()
  await expect(field).toBeFocused()
})

test('while pinyin is typed into a comment, all its lines are visible, and it can be sent', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/world-detail/world-detail?id=1')
  await button(page, '评论').tap()
  const field = page.getByRole('dialog').getByRole('textbox')
  await field.fill('今天晚上我们一起去看灯，')
  const keyboard = await page.context().newCDPSession(page)
  const text = 'hahahahahaha'
  await keyboard.send('Input.imeSetComposition', { text, selectionStart: 12, selectionEnd: 12 })
  await expect
    .poll(() => field.evaluate(({ clientHeight, scrollHeight }) => scrollHeight - clientHeight))
    .toBe(0)
  await button(page, '发送').tap()
  await expect(page.getByRole('article').getByText(`今天晚上我们一起去看灯，${text}`)).toBeVisible()
})

test('a new username can be confirmed while an input method is still composing it', async ({
  page,
  service,
}) => {
  await signIn(page, service)
  await page.goto('/#/pages/edit-profile/edit-profile')
  await page.getByRole('button', { name: /^用户名/ }).tap()
  await page.getByPlaceholder('请输入新用户名（2-12位）').tap()
  const keyboard = await page.context().newCDPSession(page)
  const text = 'lighthouse'
  await keyboard.send('Input.imeSetComposition', { text, selectionStart: 10, selectionEnd: 10 })
  await expect(button(page, '确定')).toBeEnabled()
  await button(page, '确定').tap()
  await expect(page.getByRole('button', { name: `用户名 ${text}` })).toBeVisible()
})
