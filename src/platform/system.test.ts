import { AppLauncher } from '@capacitor/app-launcher'
import { expect, test, vi } from 'vitest'
import { openExternal } from './system'

vi.mock('./runtime', () => ({ hasPhonePlugins: true }))
vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: { openUrl: vi.fn() } }))

test.each([
  ['a link to a web page is opened', 'https://quillmere.test/a?b=1', true],
  ['a link to a web page is opened even if a blank precedes it', ' HTTP://quillmere.test', true],
  ['a link to another app is opened', 'weixin://dl/business/?t=1', true],
  ['a link that contains code is not opened', 'javascript:alert(1)', false],
  [
    'a link that contains code is not opened, even if a line break disguises it',
    'java\nscript:alert(1)',
    false,
  ],
  ['a link that contains a whole web page is not opened', 'data:text/html,<script>', false],
  ['a link to a file on the phone is not opened', 'file:///etc/passwd', false],
  [
    'a link that could start any function of another Android app is not opened',
    'Intent://scan/#Intent;end',
    false,
  ],
  ['a link to a page of this app is not opened', '/pages/login/login', false],
  ['an empty link is not opened', '', false],
])('outside of the app, %s', async (_, address, opened) => {
  vi.mocked(AppLauncher.openUrl).mockClear()
  expect(openExternal(address)).toBe(opened)
  await vi.dynamicImportSettled()
  expect(AppLauncher.openUrl).toHaveBeenCalledTimes(opened ? 1 : 0)
})
