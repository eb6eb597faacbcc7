import type { Page } from '@playwright/test'
import { expect } from './scene'

/**
 * Opens a tab of the membership page. Its packages appear a moment later, because the page waits in case the user
 * taps another tab.
 */
export async function openPackages(page: Page, kind: string) {
  const tab = page.getByRole('tab', { name: kind })
  await tab.click()
  await expect(tab).toHaveAttribute('aria-selected', 'true')
}
