import { expect, test } from 'vitest'
import { textToast } from '@/platform/dialogs'
import { networkText } from './failure-keywords'
import { convertToFriendlyMessage, showFriendlyError } from './friendly-texts'

test.each([
  ['no text is invented for a missing message', undefined, undefined],
  ['an empty message stays empty', '', ''],
  ['a message that is a number instead of a text stays the same', 42, 42],
  [
    'a message about missing credits stays the same, even if it contains a technical word',
    '字数不足，network',
    '字数不足，network',
  ],
  [
    'a message that a membership is needed stays the same, even if it contains a technical word',
    '需要开通会员 timeout',
    '需要开通会员 timeout',
  ],
  [
    'a message that the membership expires stays the same, even if it contains a technical word',
    '您的会员将于今日到期 (fetch)',
    '您的会员将于今日到期 (fetch)',
  ],
  ['a message that an event has ended stays the same', '活动已到期', '活动已到期'],
  [
    'a message that contains a technical error, such as "活动已到期: Connection reset", is replaced by one about the network',
    '活动已到期: Connection reset',
    networkText,
  ],
  ['a technical message is replaced by one about the network', 'UPLOAD error', networkText],
  ['a message that already tells the user about a network problem stays the same', networkText, networkText],
  ['a message that users understand stays the same', '标题太长', '标题太长'],
])('when technical error messages are replaced by ones that users understand, %s', (_, message, text) => {
  expect(convertToFriendlyMessage(message)).toBe(text)
})

const refusal = (msg: string) => ({ message: msg, response: { status: 400, data: { msg } } })
const sensitive = expect.stringContaining('包含敏感信息，请检查修改后重新提交')

test.each([
  [
    'the reason of the service if credits are missing',
    refusal('字数不足，请购买字包'),
    '字数不足，请购买字包',
  ],
  ['the reason of the service if the membership has expired', refusal('会员已过期'), '会员已过期'],
  [
    'an explanation of what to change if a text contains sensitive content',
    refusal('标题含有敏感信息'),
    sensitive,
  ],
  [
    'a message about the network if the service reports an internal error',
    refusal('服务器内部错误'),
    networkText,
  ],
  [
    'a message about the network if the service could not be reached',
    { message: 'Failed to fetch' },
    networkText,
  ],
  ['that the generation was cancelled if the user has cancelled it', { message: '已取消生成' }, '已取消生成'],
  ['the message of the error if it is not a technical one', { msg: '标题太长' }, '标题太长'],
  ['a message about the network if the error has no message', {}, networkText],
])('after a failed request, the user sees %s', (_, failure, text) => {
  expect(showFriendlyError(failure)).toEqual(text)
  expect(textToast.value?.text).toEqual(text)
})

test('instead of a technical error such as "SQL error" the user sees the message that the page has chosen', () => {
  expect(showFriendlyError(refusal('SQL error'), '保存失败')).toBe('保存失败')
})
