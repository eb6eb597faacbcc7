import type { Page } from '@playwright/test'

/** Simulates that the user switches to the app, or away from it. */
export const setAppVisible = (page: Page, shown: boolean) =>
  page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, !shown)
