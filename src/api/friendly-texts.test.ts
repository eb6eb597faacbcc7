import { expect, test } from 'vitest'
import { textToast } from '@/platform/dialogs'
import { networkText } from './failure-keywords'
import { convertToFriendlyMessage, showFriendlyError } from './friendly-texts'

test.each([
  [undefined, undefined],
  ['', ''],
  [42, 42],
  ['字数不足，network', '字数不足，network'],
  ['需要开通会员 timeout', '需要开通会员 timeout'],
  ['您的会员将于今日到期 (fetch)', '您的会员将于今日到期 (fetch)'],
  ['活动已到期', '活动已到期'],
  ['活动已到期: Connection reset', networkText],
  ['UPLOAD error', networkText],
  [networkText, networkText],
  ['标题太长', '标题太长'],
])('the error message %j is shown as %j', (message, text) => {
  expect(convertToFriendlyMessage(message)).toBe(text)
})

const refusal = (msg: string) => ({ message: msg, response: { status: 400, data: { msg } } })
const sensitive = expect.stringContaining('包含敏感信息，请检查修改后重新提交')

test.each([
  [refusal('字数不足，请购买字包'), '字数不足，请购买字包'],
  [refusal('会员已过期'), '会员已过期'],
  [refusal('标题含有敏感信息'), sensitive],
  [refusal('服务器内部错误'), networkText],
  [{ message: 'Failed to fetch' }, networkText],
  [{ message: '已取消生成' }, '已取消生成'],
  [{ msg: '标题太长' }, '标题太长'],
  [{}, networkText],
])('after the failed request %j the user sees the message %j', (failure, text) => {
  expect(showFriendlyError(failure)).toEqual(text)
  expect(textToast.value?.text).toEqual(text)
})

test('instead of a technical error such as "SQL error" the user sees the message that the page has chosen', () => {
  expect(showFriendlyError(refusal('SQL error'), '保存失败')).toBe('保存失败')
})
