import { expect, test, vi } from 'vitest'
import { openExternal } from './system'

test.each([
  ['https://quillmere.test/a?b=1', true],
  [' HTTP://quillmere.test', true],
  ['javascript:alert(1)', false],
  ['java\nscript:alert(1)', false],
  ['data:text/html,<script>', false],
  ['file:///etc/passwd', false],
  ['intent://scan/#Intent;end', false],
  ['/pages/login/login', false],
  ['', false],
])('%j is handed to the system: %s', (address, opened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  expect(openExternal(address)).toBe(opened)
  expect(open).toHaveBeenCalledTimes(opened ? 1 : 0)
  open.mockRestore()
})
