import type { Page } from '@playwright/test'
import { button, type Service } from './scene'

export const idea = '渡口的守灯人每晚点亮一盏不属于任何船的灯。'
export const titleField = (page: Page) => page.getByPlaceholder('请输入小说名称')

/** Taps a button of the dialog that contains `title`. The wizard step below may have a button with the same name. */
export const answerDialog = (page: Page, title: string, name = '确认') =>
  page.getByRole('dialog').filter({ hasText: title }).getByRole('button', { name, exact: true }).tap()

/**
 * Makes the service create the next work but lose its reply. The list of works then fails to load, so the app cannot
 * look for the new work there.
 */
export async function loseNextCreation(service: Service) {
  await service.setNextReply({ file: 'novel.php', action: 'create', lose: true })
  await service.setNextReply({ file: 'novel.php', action: 'list', status: 502 })
}

/**
 * Pauses the next stream after its first piece of text, so that a test does not depend on the speed of the machine.
 * Lines without content keep the connection open meanwhile. Resolves with a function that lets the stream continue.
 */
export async function holdStream(service: Service, action: string, [first, ...rest]: string[]) {
  const pieces = rest.map((content) => ({ content }))
  const silence = Array<string>(600).fill(':\n\n')
  await service.set('stream.pause', 200)
  await service.setNextReply({
    file: 'novel.php',
    action,
    body: [{ content: first }, ...silence, ...pieces, { done: true }],
  })
  return () => service.set('stream.pause', 0)
}

export async function openDrawer(page: Page) {
  await page.goto('/#/pages/novels/novels')
  await page.getByRole('button', { name: '新建' }).first().tap()
}

export async function goToIdea(page: Page, type = '长篇小说') {
  await page.getByRole('radio', { name: type }).tap()
  await button(page, '下一步').tap()
  await page.getByRole('radio', { name: '女频' }).tap()
  await button(page, '下一步').tap()
}

/** Goes to the step after the template: the title of a novel, or the length of a short story. */
export async function goPastTemplate(page: Page, type?: string) {
  await goToIdea(page, type)
  await page.getByRole('textbox', { name: '创作思路' }).fill(idea)
  await button(page, '确认并生成模板').tap()
  await answerDialog(page, '确认创建')
  await button(page, '确认模板').tap()
}

export const goToInfo = (page: Page) => goPastTemplate(page)
