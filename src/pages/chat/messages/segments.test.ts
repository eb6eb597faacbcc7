import { expect, it } from 'vitest'
import { segmentReplyText, splitQuotedSpeech } from './segments'

it.each([
  [
    'text in *…* is shown as an action, and text in 「…」 as speech',
    '*她抬起头* 「你来了。」 风吹过窗台',
    ['action 她抬起头', 'speech 「你来了。」', 'action 风吹过窗台'],
  ],
  [
    'each line of a text without marks is shown as speech',
    '你好\n\n 今天去哪',
    ['speech 你好', 'speech 今天去哪'],
  ],
  ['unmarked text after a 「…」 is shown as an action', '「甲」乙\n丙', ['speech 「甲」', 'action 乙\n丙']],
  ['unmarked text before a 「…」 is shown as speech', '乙「甲」', ['speech 乙', 'speech 「甲」']],
  ['a reply that consists only of ** is shown as it is', '**', ['speech **']],
  ['HTML tags in the text stay as they are', '<b>灯</b> & 船', ['speech <b>灯</b> & 船']],
])('when the chat shows a reply of the character, %s', (_, text, expected) => {
  const segments = segmentReplyText(text)
  expect(segments.map(({ type, content }) => `${type} ${content}`)).toEqual(expected)
  expect(segments.map(({ start }) => start)).toEqual(
    segments.map((_, index) =>
      segments.slice(0, index).reduce((sum, { content }) => sum + content.length, 0),
    ),
  )
})

it('a message is split into quoted speech and the text around it', () =>
  expect(splitQuotedSpeech('他说「走」，「快」')).toEqual([
    { text: '他说', isQuote: false },
    { text: '「走」', isQuote: true },
    { text: '，', isQuote: false },
    { text: '「快」', isQuote: true },
  ]))
