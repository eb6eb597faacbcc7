import { expect, test } from 'vitest'
import { chooseOrigin } from './origin'

test.each([
  [
    'the test server if its address is set, even with blanks around it',
    '  HTTP://10.0.0.7:8080 ',
    'HTTP://10.0.0.7:8080',
  ],
  [
    'the test server if its address is set without a port',
    'https://test.example-host.cn',
    'https://test.example-host.cn',
  ],
  ['the usual server if no test server is set', undefined, 'https://own.example'],
  ['the usual server if the address of the test server is empty', '', 'https://own.example'],
  [
    'the usual server if the address of the test server is invalid because it ends with a slash',
    'http://10.0.0.7:8080/',
    'https://own.example',
  ],
  [
    'the usual server if the address of the test server is invalid because it contains a path',
    'http://10.0.0.7/api',
    'https://own.example',
  ],
  [
    'the usual server if the address of the test server is invalid because its port has too many digits',
    'http://10.0.0.7:808080',
    'https://own.example',
  ],
  [
    'the usual server if the address of the test server is invalid because it contains a login name (user@…)',
    'http://user@10.0.0.7',
    'https://own.example',
  ],
  [
    'the usual server if the address of the test server is invalid because it begins with neither http nor https',
    'ftp://10.0.0.7',
    'https://own.example',
  ],
])('the app sends its requests to %s', (_, testOrigin, origin) => {
  expect(chooseOrigin(testOrigin, 'https://own.example')).toBe(origin)
})
