import { expect, it } from 'vitest'
import { formatters, mistakeIn, type IdentityForm } from './identity-fields'
import { timeText } from './identity-texts'

it.each<[string, keyof typeof formatters, string, string]>([
  [
    'blanks and hyphens are removed from an id number',
    'id_card',
    '110101 1990-0307 001x9',
    '11010119900307001X',
  ],
  ['a letter other than X cannot be typed into an id number', 'id_card', '1101a01', '110101'],
  [
    'a bank card number is shown in groups of four digits',
    'bank_card',
    '6222-0200-0000-0018-7',
    '6222 0200 0000 0018 7',
  ],
  ['a bank card number never ends with a blank', 'bank_card', '6222 0200', '6222 0200'],
  [
    'a bank card number cannot be longer than 19 digits',
    'bank_card',
    '12345678901234567890',
    '1234 5678 9012 3456 789',
  ],
  ['blanks are removed from a phone number', 'bank_phone', '139 0000 0000', '13900000000'],
])('while the user fills in the identity form, %s', (_, name, typed, shown) =>
  expect(formatters[name](typed)).toBe(shown),
)

const right: IdentityForm = {
  real_name: '沈听澜',
  id_card: '11010119900307001X',
  bank_card: '6222 0200 0000 0187',
  bank_phone: '13900000000',
  agree: true,
}
it.each<[string, Partial<IdentityForm>, string | undefined]>([
  ['with correct data can be sent', {}, undefined],
  [
    'with an id number of 15 digits, as on older id cards, can be sent',
    { id_card: '110101900307001' },
    undefined,
  ],
  [
    'with a blank name and no id number gets an error message about the name, which comes first',
    { real_name: '     ', id_card: '' },
    '请输入真实姓名',
  ],
  ['with a name of only one character cannot be sent', { real_name: '沈', id_card: '' }, '请输入真实姓名'],
  [
    'with an id number of 16 digits cannot be sent',
    { id_card: '1101019003070011', bank_card: '' },
    '请输入正确的身份证号',
  ],
  [
    'with an id number that begins with a letter cannot be sent',
    { id_card: 'X1010119900307001X' },
    '请输入正确的身份证号',
  ],
  [
    'with a bank card number of only 15 digits cannot be sent',
    { bank_card: '6222 0200 0000 018' },
    '请输入正确的银行卡号',
  ],
  [
    'with an invalid phone number cannot be sent',
    { bank_phone: '12900000000' },
    '请输入正确的银行预留手机号',
  ],
  [
    'cannot be sent until the user agrees to the terms',
    { agree: false },
    '请先阅读并同意《签约实名认证与稿费结算授权书》',
  ],
])('an identity form %s', (_, changes, mistake) => expect(mistakeIn({ ...right, ...changes })).toBe(mistake))

it.each([
  [
    'is shown unchanged if the service sends it as a finished text',
    '2026-12-24 10:00:00',
    '2026-12-24 10:00:00',
  ],
  ['is not shown if the service sends 0', 0, ''],
  ['is not shown if the service sends an empty text', '', ''],
  ['is not shown if it is negative', -5, ''],
  ['is not shown if it is a text without a date', '明天', ''],
])('the time of an identity check %s', (_, value, text) => expect(timeText(value)).toBe(text))
it('a time that the service sends in seconds is shown as a date with hours and minutes', () =>
  expect(timeText(new Date(2026, 0, 2, 3, 4, 5).getTime() / 1000)).toBe('2026-01-02 03:04'))
