import { expect, test } from 'vitest'
import { callTargetUrl } from './submission-call-link'

test.each([
  [
    'a link to a website can be opened if it begins with https',
    'https://Example.com/calls/1',
    'https://example.com/calls/1',
  ],
  [
    'a link can be opened even if there are blanks around it',
    ' https://example.com ',
    'https://example.com/',
  ],
  ["a link to a page of the service's own website can be opened", '/writing/help', '/writing/help'],
  [
    'a link to a section of the writing community can be opened',
    '#/writing/calls?call=3',
    '#/writing/calls?call=3',
  ],
  [
    "a link to the developer's own machine can be opened during development",
    'http://localhost:8080/x',
    'http://localhost:8080/x',
  ],
  ['a link to a website cannot be opened if it begins with http instead of https', 'http://example.com/', ''],
  ['a link with a blank in the middle cannot be opened', 'https://example.com/ 6', ''],
  ['a link that contains a user name cannot be opened', 'https://me@example.com/', ''],
  [
    'a link with a backslash, which can hide where it leads, cannot be opened',
    'https://example.com\\@other.com/',
    '',
  ],
  ['a link to a website cannot be opened if it begins with // instead of https://', '//example.com', ''],
  ['a link that runs a script cannot be opened', 'javascript:alert(1)', ''],
  [
    'a link that runs a script cannot be opened, even if an invisible character hides this',
    'java\u0000script:alert(1)',
    '',
  ],
  ['a link that names no website cannot be opened', 'https://', ''],
  ['a missing link cannot be opened', undefined, ''],
])('in a call for submissions, %s', (_, named, link) => expect(callTargetUrl(named)).toBe(link))
