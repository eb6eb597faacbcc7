import type { Page } from '@playwright/test'
import { button, expect, signIn, type Service } from './scene'

export const comicFile = 'comic_editor.php'
export const shotIn = (page: Page, number: number) => button(page, `镜头#${number}`)
export const expectText = (page: Page, text: string) => expect(page.getByText(text)).toBeVisible()

export const comicRequests = async (service: Service, action: string): Promise<any[]> =>
  (await service.requests(comicFile, action)).map(({ body }) => body)

export async function openComic(page: Page, service: Service, chapter = 1) {
  await signIn(page, service)
  await page.goto(`/#/pages/comic-editor/comic-editor?chapter_id=${chapter}&source=worldview`)
}
