import { expect, type Page } from '@playwright/test'

/** Helpers for the feed, which appears on the home tab and on the service's website. */
export const rows = (page: Page) => page.locator('article')
export const titlesIn = (page: Page) => page.locator('article h3').allTextContents()
export const retry = (page: Page) => page.getByRole('button', { name: '重试' })

/**
 * Waits until all lists of the feed have loaded. Before that, rows that the user has not seen yet can still change
 * their order.
 */
export const waitForLists = (page: Page) => expect(page.getByText('加载中…')).toBeHidden()

/**
 * Scrolls down until `condition` holds, but at most to the row that is the last one when the function is called. Rows
 * that load meanwhile are ignored: on a slow machine, the test could otherwise scroll to the end of the feed.
 */
async function scrollUntil(page: Page, condition: () => Promise<boolean>) {
  const last = rows(page).nth(Math.max(await rows(page).count(), 1) - 1)
  await expect
    .poll(async () => {
      const isReached = await condition()
      if (!isReached) await last.scrollIntoViewIfNeeded()
      return isReached
    })
    .toBe(true)
}

export async function loadMoreThan(page: Page, count: number) {
  await scrollUntil(page, async () => (await rows(page).count()) > count)
  await waitForLists(page)
}

/**
 * Scrolls through the first three pages of the feed. Checks that rows which were already loaded stay in place, and that
 * no row appears twice.
 */
export async function readThreePages(page: Page) {
  let titles: string[] = []
  for (let count = 0; count < 3; count++) {
    await loadMoreThan(page, titles.length)
    const now = await titlesIn(page)
    expect(now.slice(0, titles.length)).toEqual(titles)
    titles = now
  }
  expect(new Set(titles).size).toBe(titles.length)
  return titles
}

/**
 * Scrolls until a page of the feed fails to load, taps 重试, and checks that the new rows appear below the old ones.
 */
export async function retryFailedPage(page: Page) {
  await scrollUntil(page, () => page.getByText('文章与 OC 暂时无法加载').isVisible())
  const read = await titlesIn(page)
  await retry(page).tap()
  await expect.poll(() => rows(page).count()).toBeGreaterThan(read.length)
  expect((await titlesIn(page)).slice(0, read.length)).toEqual(read)
  return read.length
}
