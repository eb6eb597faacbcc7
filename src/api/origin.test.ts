import { expect, test } from 'vitest'
import { chooseOrigin } from './origin'

test.each([
  ['  HTTP://10.0.0.7:8080 ', 'HTTP://10.0.0.7:8080'],
  ['https://test.example-host.cn', 'https://test.example-host.cn'],
  [undefined, 'https://own.example'],
  ['', 'https://own.example'],
  ['http://10.0.0.7:8080/', 'https://own.example'],
  ['http://10.0.0.7/api', 'https://own.example'],
  ['http://10.0.0.7:808080', 'https://own.example'],
  ['http://user@10.0.0.7', 'https://own.example'],
  ['ftp://10.0.0.7', 'https://own.example'],
])('if the test host of a build is set to %j, requests are sent to %j', (testHost, origin) => {
  expect(chooseOrigin(testHost, 'https://own.example')).toBe(origin)
})
