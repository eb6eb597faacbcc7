import type { Page } from '@playwright/test'

/** The phone brings the app to the front, or puts it away. */
export const showApp = (page: Page, shown: boolean) =>
  page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, !shown)
