import type { Page } from '@playwright/test'
import { expect } from './scene'

/** Of several quick taps the last one counts, so the packages change a moment after it. */
export async function openPackages(page: Page, kind: string) {
  const tab = page.getByRole('tab', { name: kind })
  await tab.click()
  await expect(tab).toHaveAttribute('aria-selected', 'true')
}
