import { expect, test } from 'vitest'
import { callTargetUrl } from './submission-call-link'

test.each([
  ['https://Example.com/calls/1', 'https://example.com/calls/1'],
  [' https://example.com ', 'https://example.com/'],
  ['/writing/help', '/writing/help'],
  ['#/writing/calls?call=3', '#/writing/calls?call=3'],
  ['http://localhost:8080/x', 'http://localhost:8080/x'],
  ['http://example.com/', ''],
  ['https://example.com/ 6', ''],
  ['https://me@example.com/', ''],
  ['https://example.com\\@other.com/', ''],
  ['//example.com', ''],
  ['javascript:alert(1)', ''],
  ['java\u0000script:alert(1)', ''],
  ['https://', ''],
  [undefined, ''],
])(
  'a call for submissions only opens safe links, and unsafe ones are replaced by an empty text: %j becomes "%s"',
  (named, link) => expect(callTargetUrl(named)).toBe(link),
)
