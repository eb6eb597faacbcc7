import { expect, type Page } from '@playwright/test'

/** The feed of the home tab, which the service's website shows as well. */
export const rows = (page: Page) => page.locator('article')
export const titlesIn = (page: Page) => page.locator('article h3').allTextContents()
export const retry = (page: Page) => page.getByRole('button', { name: '重试' })

/** Lists that come late may still change the order of rows that nobody has read. */
export const waitForLists = (page: Page) => expect(page.getByText('加载中…')).toBeHidden()

/**
 * Scrolls to the last row until something is so. Rows that join below it meanwhile are left alone: on a slow machine they
 * would lead from page to page, to the end of the feed.
 */
async function scrollUntil(page: Page, isSo: () => Promise<boolean>) {
  const last = rows(page).nth(Math.max(await rows(page).count(), 1) - 1)
  await expect
    .poll(async () => {
      const isReached = await isSo()
      if (!isReached) await last.scrollIntoViewIfNeeded()
      return isReached
    })
    .toBe(true)
}

/** Until there are more rows than so many. */
export async function readOn(page: Page, count: number) {
  await scrollUntil(page, async () => (await rows(page).count()) > count)
  await waitForLists(page)
}

/** What was read stays where it is, and nothing comes twice. */
export async function readThreePages(page: Page) {
  let titles: string[] = []
  for (let count = 0; count < 3; count++) {
    await readOn(page, titles.length)
    const now = await titlesIn(page)
    expect(now.slice(0, titles.length)).toEqual(titles)
    titles = now
  }
  expect(new Set(titles).size).toBe(titles.length)
  return titles
}

/** The next page fails; asked for again, it joins the rows that were read. */
export async function readPastFailure(page: Page) {
  await scrollUntil(page, () => page.getByText('文章与 OC 暂时无法加载').isVisible())
  const read = await titlesIn(page)
  await retry(page).tap()
  await expect.poll(() => rows(page).count()).toBeGreaterThan(read.length)
  expect((await titlesIn(page)).slice(0, read.length)).toEqual(read)
  return read.length
}
