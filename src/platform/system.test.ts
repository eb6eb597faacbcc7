import { AppLauncher } from '@capacitor/app-launcher'
import { expect, test, vi } from 'vitest'
import { openExternal } from './system'

vi.mock('./runtime', () => ({ hasPhonePlugins: true }))
vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: { openUrl: vi.fn() } }))

test.each([
  ['https://quillmere.test/a?b=1', true],
  [' HTTP://quillmere.test', true],
  ['weixin://dl/business/?t=1', true],
  ['javascript:alert(1)', false],
  ['java\nscript:alert(1)', false],
  ['data:text/html,<script>', false],
  ['file:///etc/passwd', false],
  ['Intent://scan/#Intent;end', false],
  ['/pages/login/login', false],
  ['', false],
])('is the link %j opened outside of the app? %s', async (address, opened) => {
  vi.mocked(AppLauncher.openUrl).mockClear()
  expect(openExternal(address)).toBe(opened)
  await vi.dynamicImportSettled()
  expect(AppLauncher.openUrl).toHaveBeenCalledTimes(opened ? 1 : 0)
})
