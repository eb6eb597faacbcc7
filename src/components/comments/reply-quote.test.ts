import { expect, it } from 'vitest'
import { parseReplyQuote, quoteReply, withoutQuote, withPublicNames } from './reply-quote'

const twenty = '一二三四五六七八九十一二三四五六七八九十'

it.each([
  [
    'the reply begins with the name of the other user and the text of the comment',
    { username: '小明', content: '好的' },
    '回复 @小明：好的 | 谢谢',
  ],
  [
    'a comment of 20 Chinese characters is quoted in full',
    { user_name: '小明', content: twenty },
    `回复 @小明：${twenty} | 谢谢`,
  ],
  [
    'the other user is called 墨友 if the user name is a phone number',
    { username: '用户_13800000000', content: '好的' },
    '回复 @墨友：好的 | 谢谢',
  ],
  [
    'only the first 20 Chinese characters of a longer comment are quoted',
    { content: `${twenty}一` },
    `回复 @用户：${twenty}... | 谢谢`,
  ],
  [
    'an emoji that does not fit at the end of the quote is left out',
    { username: '小明', content: `${twenty.slice(1)}😀好` },
    `回复 @小明：${twenty.slice(1)}... | 谢谢`,
  ],
  [
    'an emoji that just fits at the end of the quote is kept',
    { username: '小明', content: `${twenty.slice(2)}😀好` },
    `回复 @小明：${twenty.slice(2)}😀... | 谢谢`,
  ],
])('when the user replies to a comment, %s', (_, target, text) =>
  expect(quoteReply({ id: 1, ...target }, '谢谢')).toBe(text),
)

it.each([
  ['all three are found', '回复 @小明：好的 | 谢谢', ['小明', '好的', '谢谢']],
  ['the quote is empty if there is none', '回复 @小明:很好', ['小明', '', '很好']],
  [
    'a phone number that is used as the name is replaced by 墨友',
    '回复 @13800000000：好的 | 谢谢',
    ['墨友', '好的', '谢谢'],
  ],
  [
    'only the name is split off if the text has several lines',
    '回复 @小明：好的 | 谢谢\n明天见',
    ['小明', '', '好的 | 谢谢\n明天见'],
  ],
  [
    'only the name is split off if the quote has several lines',
    '回复 @小明：一\n二 | 谢谢',
    ['小明', '', '一\n二 | 谢谢'],
  ],
  [
    'the quote ends at the first vertical bar, even if the quoted comment contains one',
    '回复 @小明：回复 @小红：好 | 是 | 谢谢',
    ['小明', '回复 @小红：好', '是 | 谢谢'],
  ],
  [
    'the name ends at the first colon, even if the user name contains one',
    '回复 @小:明：好的 | 谢谢',
    ['小', '明：好的', '谢谢'],
  ],
  ['a comment without a colon after the name counts as an ordinary comment', '回复 @小明', null],
  ['a comment with a space in front of 回复 counts as an ordinary comment', ' 回复 @小明：好', null],
  ['an empty comment counts as an ordinary comment', '', null],
])(
  'when a reply such as 回复 @小明：好的 | 谢谢 is split into name, quote and text, %s',
  (_, text, quote) => {
    const [quoteUser, quoteContent, mainContent] = quote ?? ['', '', text]
    expect(parseReplyQuote(text)).toEqual({ hasQuote: Boolean(quote), quoteUser, quoteContent, mainContent })
  },
)

it.each([
  ['回复 @小明：好的 | 谢谢', '回复 @小明：谢谢'],
  ['谢谢 | 好的', '谢谢 | 好的'],
])(
  'a quote at the beginning of a comment is hidden, and a comment without a quote is shown in full: %j is shown as %j',
  (text, read) => expect(withoutQuote(text)).toBe(read),
)

it.each([
  [
    'a phone number that is used as a user name is replaced by 墨友',
    '回复 @小明：回复 @用户_13800000000：好... | 谢谢',
    '回复 @小明：回复 @墨友：好... | 谢谢',
  ],
  ['a phone number in the text of the comment stays', '打 13800000000：回复 @我', '打 13800000000：回复 @我'],
  ['a missing text becomes an empty one', null, ''],
])('when a comment is shown, %s', (_, text, read) => expect(withPublicNames(text)).toBe(read))
