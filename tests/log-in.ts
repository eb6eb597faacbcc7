import type { Page } from '@playwright/test'
import { slide } from './slide'

export async function fillLogin(page: Page, username = '13800000000', password = 'quillmere') {
  await page.getByPlaceholder('请输入用户名或手机号').fill(username)
  await page.getByPlaceholder('请输入密码').fill(password)
}

/** Fills in the login page, including the slide check and the agreement, and taps the login button. */
export async function logIn(page: Page, username?: string) {
  await fillLogin(page, username)
  await slide(page, 1)
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}
