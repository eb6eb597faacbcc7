import type { Page } from '@playwright/test'
import { signIn, type Service } from './scene'

const button = (page: Page, name: string) => page.getByRole('button', { name })

/** A world with its era and without special powers, at the step that lays out its continents. */
export async function openGeography(page: Page, service: Service) {
  await signIn(page, service)
  await page.goto('/#/pages/co-create-worldview/co-create-worldview')
  await button(page, '下一步：定义规则').waitFor()
  await page.getByRole('group').first().waitFor()
  for (const dimension of await page.getByRole('group').all())
    await dimension.getByRole('button').first().tap()
  await button(page, '下一步：定义规则').tap()
  await button(page, '无特殊力量').tap()
  await button(page, '无等级体系').tap()
  await button(page, '关闭').last().tap()
  await button(page, '下一步：规划地理').tap()
}

/** Puts a continent on the canvas; its dialog is open then. */
export const addContinent = (page: Page, template: string) =>
  page.getByRole('group', { name: '添加新大陆' }).getByRole('button', { name: template }).tap()
